#include "formats/pdf/PdfAccess.h"

#include <openssl/provider.h>
#include <podofo/podofo.h>

#include <unordered_set>

#include "core/text/Unicode.h"
#include "formats/base/VyrnObjectImporter.h"
#include "formats/pdf/PdfFilters.h"
#include "formats/pdf/PdfTable.h"

namespace pdf {

namespace {

struct Library {
  Library() {
    PoDoFo::PdfError::EnableLogging(false);
    PoDoFo::PdfError::EnableDebug(false);
  }

  // Some encrypted files need RC4, which is in the first. Once a provider is loaded, the usual one must be loaded, too.
  using Provider = std::unique_ptr<OSSL_PROVIDER, decltype(&OSSL_PROVIDER_unload)>;
  Provider legacy{OSSL_PROVIDER_load(nullptr, "legacy"), OSSL_PROVIDER_unload};
  Provider usual{OSSL_PROVIDER_load(nullptr, "default"), OSSL_PROVIDER_unload};
};

// Whether the streams that PoDoFo unpacks while it loads a file have a reasonable size: PoDoFo itself sets no limit.
bool HasModestTables(std::string_view file) {
  Budget budget(file.size(), {});
  for (const std::string_view type : {"/ObjStm", "/XRef"}) {
    for (std::size_t at = file.find(type); at != file.npos; at = file.find(type, at)) {
      at = file.find("stream", at);
      at = at == file.npos ? at : file.find_first_not_of("stream\r\n", at);
      if (at == file.npos) break;
      const Decoded table = Inflate(file.substr(at, file.find("stream", at) - at), budget);
      if (table.isTooLarge || !budget.Spend(table.bytes.size())) return false;
    }
  }
  return true;
}

}  // namespace

Object::Object(const PoDoFo::PdfMemDocument* document, const PoDoFo::PdfObject* object) : m_document(document) {
  constexpr int kLongestChain = 8;
  try {
    for (int links = 0; object && object->IsReference(); ++links) {
      object = links < kLongestChain ? document->GetObjects().GetObject(object->GetReference()) : nullptr;
      m_isBroken = !object;
    }
    if (object && !object->IsNull()) m_object = object;
  } catch (...) {  // a PdfError is no std::exception
    m_isBroken = true;
  }
}

bool Object::IsTrue() const { return m_object && m_object->IsBool() && m_object->GetBool(); }
bool Object::IsInteger() const { return m_object && m_object->IsNumber(); }
bool Object::IsArray() const { return m_object && m_object->IsArray(); }
bool Object::IsDictionary() const { return m_object && m_object->IsDictionary(); }

Object Object::operator[](std::string_view key) const {
  return IsDictionary() ? Object(m_document, m_object->GetDictionary().GetKey(std::string(key))) : Object();
}

std::vector<Object> Object::GetElements() const {
  if (!IsArray()) return m_object || m_isBroken ? std::vector{*this} : std::vector<Object>();
  std::vector<Object> elements;
  for (const PoDoFo::PdfObject& each : m_object->GetArray()) elements.emplace_back(m_document, &each);
  return elements;
}

double Object::GetNumber(double otherwise) const {
  return IsInteger() || (m_object && m_object->IsReal()) ? m_object->GetReal() : otherwise;
}

std::vector<double> Object::GetNumbers() const {
  std::vector<double> numbers;
  if (!IsArray()) return numbers;
  for (const Object& each : GetElements()) numbers.push_back(each.GetNumber());
  return numbers;
}

CZR_Matrix Object::GetMatrix() const {
  const std::vector<double> n = GetNumbers();
  return n.size() == 6 ? CZR_Matrix::Affine(n[0], n[1], n[2], n[3], n[4], n[5]) : CZR_Matrix();
}

std::string_view Object::GetName() const {
  return m_object && m_object->IsName() ? m_object->GetName().GetName() : std::string_view();
}

std::string Object::GetString() const {
  if (!m_object || !(m_object->IsString() || m_object->IsHexString()) || !m_object->GetString().IsValid()) return {};
  const PoDoFo::PdfString& text = m_object->GetString();
  // PoDoFo takes away what looks like a byte order mark.
  return (text.IsUnicode() ? "\xFE\xFF" : "") + std::string(text.GetString(), std::size_t(text.GetLength()));
}

CZR_String Object::GetText() const {
  const std::string bytes = GetString();
  const bool isWide = bytes.starts_with("\xFE\xFF");
  std::u16string text;
  for (std::size_t i = isWide ? 2 : 0; i + isWide < bytes.size(); i += isWide ? 2 : 1) {
    const auto high = std::uint8_t(bytes[i]);
    text += isWide ? char16_t(high << 8 | std::uint8_t(bytes[i + 1])) : char16_t(high);
  }
  return ZR_Utf16ToUtf8(text);
}

std::optional<std::string_view> Object::GetRawStream() const try {
  if (!IsDictionary() || !m_object->HasStream()) return std::nullopt;
  const auto& stream = dynamic_cast<const PoDoFo::PdfMemStream&>(*m_object->GetStream());
  return std::string_view(stream.Get(), std::size_t(stream.GetLength()));
} catch (...) {
  return std::nullopt;
}

Document::Document(std::string_view file) : m_fileSize(file.size()), m_problem(Load(file)) {
  if (m_problem != TextId{}) m_pages.clear();
}

Document::~Document() = default;

TextId Document::Load(std::string_view file) {
  constexpr std::string_view kSignature = "%PDF-";
  constexpr std::size_t kLatestStart = 1024, kTail = 1024;
  const std::size_t start = file.substr(0, kLatestStart + kSignature.size()).find(kSignature);
  if (start == file.npos) return Text::kNotPdf;
  file.remove_prefix(start);
  if (!HasModestTables(file)) return Text::kTooComplex;
  static const Library prepared;
  // None: the file is not read yet. TextId{}: it is, and all is well. Objects without an end would be lost: such a file
  // is repaired first.
  std::optional<TextId> problem = HasOpenObjects(file) ? std::nullopt : LoadObjects(file);
  constexpr std::string_view kWithVersion = "%PDF-1.7";
  // The file's table may count from the very first byte, before the PDF begins. PoDoFo wants the signature there, so it
  // takes the place of what comes before the PDF, with blanks behind it.
  if (!problem && start >= kWithVersion.size()) {
    std::string padded(file.substr(0, kWithVersion.size()));
    padded.append(start - padded.size(), ' ').append(file);
    problem = LoadObjects(padded);
  }
  if (!problem) {  // PoDoFo needs exactly 20 bytes for each entry of the table, and an end for each object
    if (const std::optional<std::string> repaired = WithPlainTable(file)) problem = LoadObjects(*repaired);
  }
  if (problem) return *problem;
  const bool hasEnd = file.find("%%EOF", file.size() - std::min(file.size(), kTail)) != file.npos;
  return hasEnd ? Text::kPdfHasWrongTable : Text::kPdfIsCutOff;
}

// None: the file's table leads to wrong places.
std::optional<TextId> Document::LoadObjects(std::string_view file) {
  try {
    m_pages.clear();
    m_document = std::make_unique<PoDoFo::PdfMemDocument>();
    m_document->LoadFromBuffer(file.data(), long(file.size()));
    ListHiddenLayers();
    if (ListPages()) return m_pages.empty() ? Text::kNothingToImport : TextId{};
  } catch (const PoDoFo::PdfError& error) {
    if (error.GetError() == PoDoFo::ePdfError_InvalidPassword) return Text::kPdfHasPassword;
  } catch (...) {
    return Text::kFileDamaged;
  }
  return std::nullopt;
}

void Document::ListHiddenLayers() {
  const Object all = Object(m_document.get(), m_document->GetCatalog())["OCProperties"], usual = all["D"];
  if (usual["BaseState"].GetName() == "OFF") {
    for (const Object& layer : all["OCGs"].GetElements()) m_hiddenLayers.insert(layer.GetIdentity());
    for (const Object& layer : usual["ON"].GetElements()) m_hiddenLayers.erase(layer.GetIdentity());
  }
  for (const Object& layer : usual["OFF"].GetElements()) m_hiddenLayers.insert(layer.GetIdentity());
  m_hiddenLayers.erase(nullptr);
}

// Pages are the leaves of a tree. What a node does not state itself, it inherits from the one above. False: there
// are pages, but none can be read. If some can, broken ones are listed, too, so that all keep their numbers.
bool Document::ListPages() {
  constexpr double kLargestUnit = 1e5;
  struct Node {
    Object self;
    Object inherited, box;  // the resources and the page's size from above
    double rotation = 0;    // from above
  };
  std::vector<Node> waiting{{Object(m_document.get(), m_document->GetCatalog())["Pages"], {}, {}}};
  if (!waiting[0].self.IsDictionary()) return false;
  std::unordered_set<const void*> seen;
  while (!waiting.empty()) {
    const auto [node, inherited, outerBox, outerRotation] = waiting.back();
    waiting.pop_back();
    const Object resources = node["Resources"] ? node["Resources"] : inherited, kids = node["Kids"];
    const double rotation = node["Rotate"].GetNumber(outerRotation);
    const Object box = node["CropBox"] ? node["CropBox"] : node["MediaBox"] ? node["MediaBox"] : outerBox;
    if (!kids) {
      const double unit = node["UserUnit"].GetNumber(1);
      m_pages.push_back({node.IsBroken() ? node : node["Contents"], resources, node["Annots"], box, rotation,
                         unit > 0 && unit < kLargestUnit ? unit : 1});
    } else if (seen.insert(kids.GetIdentity()).second) {
      const std::vector<Object> all = kids.GetElements();
      for (auto kid = all.rbegin(); kid != all.rend(); ++kid) waiting.push_back({*kid, resources, box, rotation});
    }
  }
  return m_pages.empty() || !std::ranges::all_of(m_pages, &Object::IsBroken, &Page::contents);
}

}  // namespace pdf
