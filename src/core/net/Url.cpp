/*
 * Sends http and https requests with libcurl, which is loaded at the first one, and encodes and
 * decodes their texts. Get and Post each build a Request, set its options and block in Send, while
 * curl hands the answer to OnData and asks OnProgress whether to go on. A step that fails clears
 * m_isReady, and Send then returns nothing without asking the server. The status goes to m_status,
 * where WasUnauthorized finds it.
 */
#include "core/net/Url.h"

#include <curl/curl.h>
#include <spdlog/spdlog.h>

#include <charconv>

#include "core/platform/LateLibrary.h"
#include "core/platform/Platform.h"
#include "core/text/Ascii.h"
#include "core/threads/Job.h"

namespace {

constexpr long kMostRedirections = 8;

struct Curl : LateLibrary {
  Curl() : LateLibrary("libcurl.so.4") {
    // The function pointers below are members, so they are looked up before this body runs, and
    // the test covers them all.
    if (*this) curl_global_init(CURL_GLOBAL_DEFAULT);
  }
  ZR_LATE_FUNCTION(curl_global_init);
  ZR_LATE_FUNCTION(curl_easy_init);
  ZR_LATE_FUNCTION(curl_easy_cleanup);
  ZR_LATE_FUNCTION(curl_easy_setopt);
  ZR_LATE_FUNCTION(curl_easy_getinfo);
  ZR_LATE_FUNCTION(curl_easy_perform);
  ZR_LATE_FUNCTION(curl_easy_strerror);
  ZR_LATE_FUNCTION(curl_mime_init);
  ZR_LATE_FUNCTION(curl_mime_free);
  ZR_LATE_FUNCTION(curl_mime_addpart);
  ZR_LATE_FUNCTION(curl_mime_name);
  ZR_LATE_FUNCTION(curl_mime_filename);
  ZR_LATE_FUNCTION(curl_mime_data);
};

const Curl& GetCurl() {
  // Built once, even when several workers make their first request together.
  static const Curl curl;
  return curl;
}

class Request {
 public:
  Request(const CZR_String& address, std::chrono::seconds patience, std::size_t limit, CZR_VyrnProgress* progress)
      : m_patience(patience), m_limit(limit), m_progress(progress) {
    Set(CURLOPT_URL, address.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    // An encrypted request must not be redirected to an unencrypted address.
    Set(CURLOPT_REDIR_PROTOCOLS_STR, ZR_IsEqualNoCase(address.substr(0, 6), "https:") ? "https" : "http,https");
    // A request to this machine goes to no proxy: it would leave the machine, unencrypted.
    if (CZR_Url(address).IsLoopback()) Set(CURLOPT_PROXY, "");
    Set(CURLOPT_MAXREDIRS, kMostRedirections);
    // Requests run on worker threads, where curl must not use signals for its timeouts.
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_USERAGENT, "Zandrel");
    Set(CURLOPT_WRITEFUNCTION, &Request::OnData);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_XFERINFOFUNCTION, &Request::OnProgress);
    Set(CURLOPT_XFERINFODATA, this);
    // curl leaves OnProgress uncalled unless this is 0, and then neither patience nor cancelling
    // would work.
    Set(CURLOPT_NOPROGRESS, 0L);
  }

  // After one failure no further option is set. curl_easy_setopt takes variable arguments and does
  // not convert them, so numbers must be passed as long, like 1L.
  void Set(CURLoption option, auto value) {
    m_isReady = m_isReady && m_curl.curl_easy_setopt(m_handle.get(), option, value) == CURLE_OK;
  }

  // The token is not sent on when a redirection leads to another host, port or scheme.
  void SetToken(const CZR_String& token) {
    if (token.empty()) return;
    Set(CURLOPT_HTTPAUTH, CURLAUTH_BEARER);
    Set(CURLOPT_XOAUTH2_BEARER, token.c_str());
  }

  void SetParts(std::span<const FormField> fields) {
    if (!m_isReady) return;
    m_parts.reset(m_curl.curl_mime_init(m_handle.get()));
    for (const FormField& field : fields) {
      curl_mimepart* const part = m_curl.curl_mime_addpart(m_parts.get());
      m_curl.curl_mime_name(part, field.name.c_str());
      if (!field.fileName.empty()) m_curl.curl_mime_filename(part, field.fileName.c_str());
      // The size is passed along, so a file's content may contain zero bytes.
      m_isReady = m_isReady && m_curl.curl_mime_data(part, field.value.data(), field.value.size()) == CURLE_OK;
    }
    Set(CURLOPT_MIMEPOST, m_parts.get());
  }

  std::optional<Bytes> Send(long& status) {
    if (!m_isReady) return {};
    const CURLcode result = m_curl.curl_easy_perform(m_handle.get());
    m_curl.curl_easy_getinfo(m_handle.get(), CURLINFO_RESPONSE_CODE, &status);
    // curl reports CURLE_OK for a 404, too, so the status is checked as well: 204 / 100 is 2, 404
    // / 100 is 4. The answer is moved out, so a Request is good for one Send.
    if (result == CURLE_OK && status / 100 == 2) return std::move(m_answer);
    spdlog::warn("A request has failed: {}, status {}", m_curl.curl_easy_strerror(result), status);
    return {};
  }

 private:
  using Clock = std::chrono::steady_clock;

  static std::size_t OnData(char* data, std::size_t, std::size_t size, void* self) {
    Request& request = *static_cast<Request*>(self);
    // What is held never exceeds the limit, so the subtraction cannot wrap. With a limit of 100
    // and 90 held, a block of 20 is refused; returning 0 for it makes curl break off.
    if (size > request.m_limit - request.m_answer.size()) return 0;
    request.m_answer.insert(request.m_answer.end(), data, data + size);
    return size;
  }

  // curl calls this at least once a second, and gives up when it returns anything but 0.
  static int OnProgress(void* self, curl_off_t toGet, curl_off_t got, curl_off_t toSend, curl_off_t sent) {
    Request& request = *static_cast<Request*>(self);
    // Any change in the bytes moved restarts the patience, so a long transfer may go on as long as
    // it is not silent. The clock starts with the Request, so connecting counts, too.
    if (std::exchange(request.m_moved, got + sent) != got + sent) {
      request.m_lastMove = Clock::now();
      if (request.m_progress && toGet + toSend > 0) request.m_progress->SetProgress(got + sent, toGet + toSend);
    }
    return Clock::now() - request.m_lastMove > request.m_patience ||
           (request.m_progress && request.m_progress->IsCancelled());
  }

  const Curl& m_curl = GetCurl();
  // Members are destroyed in reverse order, so the handle goes before the parts it refers to. Both
  // need m_curl, which must stay first.
  std::unique_ptr<curl_mime, void (*)(curl_mime*)> m_parts{nullptr, m_curl.curl_mime_free};
  const std::unique_ptr<CURL, void (*)(CURL*)> m_handle{m_curl ? m_curl.curl_easy_init() : nullptr,
                                                        m_curl.curl_easy_cleanup};
  bool m_isReady = m_handle != nullptr;
  std::chrono::seconds m_patience;
  std::size_t m_limit;
  CZR_VyrnProgress* m_progress;
  curl_off_t m_moved = 0;  // bytes, both ways
  Clock::time_point m_lastMove = Clock::now();
  Bytes m_answer;
};

}  // namespace

bool CZR_Url::IsLoopback() const {
  for (const std::string_view start : {"http://127.0.0.1", "http://localhost", "http://[::1]"}) {
    if (!m_address.starts_with(start)) continue;
    std::string_view port = std::string_view(m_address).substr(start.size());
    port = port.substr(0, port.find('/'));
    // Only a port may follow the host: ":8080" is accepted, but ".other" is not, as that would be
    // the name of another host.
    return port.empty() || (port.front() == ':' && ZR_IsDigits(port.substr(1)));
  }
  return false;
}

bool CZR_Url::Launch() const {
  const auto& open = ZR_Platform().openUrl;
  return open && open(m_address);
}

std::optional<Bytes> CZR_Url::Get(std::size_t limit, CZR_VyrnProgress* progress) const {
  Request request(m_address, m_patience, limit, progress);
  request.SetToken(m_token);
  request.Set(CURLOPT_FOLLOWLOCATION, 1L);
  return request.Send(m_status);
}

std::optional<Bytes> CZR_Url::Post(std::span<const FormField> fields, std::size_t limit,
                                   CZR_VyrnProgress* progress) const {
  Request request(m_address, m_patience, limit, progress);
  request.SetToken(m_token);
  // One file among the fields sends all of them as parts; otherwise they become a body such as
  // a=1&b=x%20y.
  if (std::ranges::any_of(fields, [](const FormField& field) { return !field.fileName.empty(); })) {
    request.SetParts(fields);
    return request.Send(m_status);
  }
  std::string body;
  for (const FormField& field : fields)
    body += (body.empty() ? "" : "&") + Encode(field.name) + "=" + Encode(field.value);
  // curl keeps only the pointer, so the body must live until Send returns. This option also makes
  // the request a POST, even with an empty body.
  request.Set(CURLOPT_POSTFIELDS, body.c_str());
  return request.Send(m_status);
}

CZR_String CZR_Url::Encode(std::string_view text, std::string_view plain) {
  CZR_String encoded;
  // Unsigned, so that a byte above 127 gives two hex digits: é in UTF-8 becomes %C3%A9.
  for (const unsigned char c : text) {
    const bool stays = ZR_IsDigit(c) || ZR_IsLetter(c) || plain.find(char(c)) != plain.npos;
    encoded += stays ? std::string(1, char(c)) : fmt::format("%{:02X}", c);
  }
  return encoded;
}

CZR_String CZR_Url::Decode(std::string_view text) {
  std::string decoded;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char* const digits = text.data() + i + 1;
    unsigned char c = 0;
    // Both digits must be there and be hexadecimal: %2F becomes a slash, while %4 at the end and
    // %4G stay as they are. A plus sign stays, too.
    const bool isCoded =
        text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, c, 16).ptr == digits + 2;
    decoded += isCoded ? char(c) : text[i];
    if (isCoded) i += 2;
  }
  return decoded;
}
