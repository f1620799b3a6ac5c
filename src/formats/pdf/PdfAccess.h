// Access to the objects of a PDF file. Only this file uses PoDoFo, and follows references. Nothing here throws.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/text/String.h"
#include "geometry/Matrix.h"

namespace PoDoFo {
class PdfMemDocument;
class PdfObject;
}  // namespace PoDoFo

namespace Text {
inline constexpr TextId kNotPdf{25010};
inline constexpr TextId kPdfHasPassword{25011};
inline constexpr TextId kPdfIsCutOff{25012};
inline constexpr TextId kPdfHasWrongTable{25013};
}  // namespace Text

namespace pdf {

// An object of a document, which must outlive it. All functions can be called for any object: if it is of another kind,
// they give nothing, or 0.
class Object {
 public:
  Object() = default;
  Object(const PoDoFo::PdfMemDocument* document, const PoDoFo::PdfObject* object);

  explicit operator bool() const { return m_object != nullptr; }
  bool IsBroken() const { return m_isBroken; }  // true: a reference whose object is missing or cannot be read
  bool IsTrue() const;
  bool IsInteger() const;
  bool IsArray() const;
  bool IsDictionary() const;  // also true for a stream
  const void* GetIdentity() const { return m_object; }

  Object operator[](std::string_view key) const;
  std::vector<Object> GetElements() const;  // an object that is no array is the only element
  double GetNumber(double otherwise = 0) const;
  std::vector<double> GetNumbers() const;  // for an array
  CZR_Matrix GetMatrix() const;            // the identity if it is none
  std::string_view GetName() const;
  std::string GetString() const;
  CZR_String GetText() const;                            // of a string that people read
  std::optional<std::string_view> GetRawStream() const;  // decrypted, but still encoded by its filters

 private:
  const PoDoFo::PdfMemDocument* m_document = nullptr;
  const PoDoFo::PdfObject* m_object = nullptr;
  bool m_isBroken = false;
};

class Document {
 public:
  struct Page {
    Object contents{}, resources{}, annotations{}, box{};
    double rotation = 0;  // degrees, clockwise
    double unit = 1;      // the length of the page's unit, in points
  };

  explicit Document(std::string_view file);
  ~Document();

  const std::vector<Page>& GetPages() const { return m_pages; }
  // The layers, by their objects' identities.
  const std::set<const void*>& GetHiddenLayers() const { return m_hiddenLayers; }
  TextId GetProblem() const { return m_problem; }  // why the document has no pages
  std::size_t GetFileSize() const { return m_fileSize; }

 private:
  TextId Load(std::string_view file);
  std::optional<TextId> LoadObjects(std::string_view file);
  bool ListPages();
  void ListHiddenLayers();

  std::unique_ptr<PoDoFo::PdfMemDocument> m_document;
  std::vector<Page> m_pages;
  std::set<const void*> m_hiddenLayers;
  std::size_t m_fileSize;
  TextId m_problem;
};

}  // namespace pdf
