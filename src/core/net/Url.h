// A web address: opened in the user's browser, or asked by http or https.
#pragma once

#include <chrono>
#include <optional>
#include <span>

#include "core/Bytes.h"
#include "core/text/String.h"

class CZR_VyrnProgress;

struct FormField {
  CZR_String name{}, value{};
  CZR_String fileName{};  // not empty: the value is the content of a file of that name
};

class CZR_Url {
 public:
  // A server that is silent for as long as the patience lasts has failed.
  explicit CZR_Url(std::string_view address, std::chrono::seconds patience = std::chrono::seconds(20))
      : m_address(address), m_patience(patience) {}

  void SetToken(std::string_view token) { m_token = CZR_String(token); }  // for this server alone, in a header

  bool IsWeb() const { return m_address.starts_with("https://") || m_address.starts_with("http://"); }
  bool IsLoopback() const;                                  // plain http to this machine
  bool WasUnauthorized() const { return m_status == 401; }  // the last request

  bool Launch() const;  // in the user's browser, or what else the address asks for; false: nothing opens it

  // They block, so they are for workers. None: no whole answer of at most `limit` bytes with a status 2xx, or the user
  // has cancelled. The progress is told how far they are.
  std::optional<Bytes> Get(std::size_t limit, CZR_VyrnProgress* progress = nullptr) const;
  // Encoded like a query; with a file among the fields, in parts. It follows no redirection: fields may be secret.
  std::optional<Bytes> Post(std::span<const FormField> fields, std::size_t limit,
                            CZR_VyrnProgress* progress = nullptr) const;

  static CZR_String Encode(std::string_view text,
                           std::string_view plain = {});  // as %XX, but letters, digits and those
  static CZR_String Decode(std::string_view text);

 private:
  CZR_String m_address, m_token{};
  std::chrono::seconds m_patience;
  mutable long m_status = 0;
};
