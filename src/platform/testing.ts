/** Takes the place of XMLHttpRequest where tests run without a browser. It tells nothing of its progress. */
export class PostByFetch {
  status = 0
  upload = {} as Pick<XMLHttpRequestUpload, 'onprogress'>
  onload = () => {}
  onerror = () => {}
  private url = ''

  open(_: string, url: string): void {
    this.url = url
  }

  send(body: FormData): void {
    fetch(this.url, { method: 'POST', body }).then(({ status }) => {
      this.status = status
      this.onload()
    }).catch(() => this.onerror())
  }

  abort(): void {}
}
