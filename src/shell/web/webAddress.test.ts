import { expect, test } from 'vitest'
import { hostOf, readWebAddress } from './webAddress'

const encoded = encodeURIComponent

test.each([
  ['https://a.example/b?c=%2520#d', 'https://a.example/b?c=%2520#d'],
  [encoded('http://a.example/b?c=%20d'), 'http://a.example/b?c=%20d'],
  [' HTTPS://A.example ', 'HTTPS://A.example'],
  [undefined, ''],
  ['%', ''],
  [encoded('https://a.example/b c'), ''],
  ['javascript:alert(1)', ''],
  [encoded('javascript:alert("https://a.example")'), ''],
  ['data:text/html,a', ''],
  ['//a.example', ''],
  ['https://', ''],
  [encoded(encoded('https://a.example')), ''],
  ['https://write.example:443/CGI-BIN/appmsgpublish?a=1', ''],
  ['https://write.example/cgi-bin/appmsgpublished', 'https://write.example/cgi-bin/appmsgpublished'],
  ['https://write.example:8080/cgi-bin/appmsgpublish', 'https://write.example:8080/cgi-bin/appmsgpublish'],
])('%s is shown as "%s"', (pageUrl, address) => {
  expect(readWebAddress(pageUrl, 'write.example')).toBe(address)
})

test('the log learns a plain host at most', () => {
  expect(['https://a.example/secret', 'https://me:secret@a.example', ''].map(hostOf)).toEqual(['a.example', '(unknown)', '(unknown)'])
})
