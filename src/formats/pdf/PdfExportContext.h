// Writes a PDF file with one page: numbered objects, resources, and the operators that draw the page.
#pragma once

#include <map>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/color/Color.h"
#include "core/files/AtomicFile.h"
#include "geometry/Matrix.h"

class CZR_Image;
class CZR_VyrnGradient;
class Picture;

class CZR_PdfExportContext {
 public:
  explicit CZR_PdfExportContext(const CZR_Path& path);
  bool IsOpen() const { return m_file.IsOpen(); }
  // The size is in points. If this fails or is never called, a file of that name is as it was.
  WriteResult EndDocument(Point size);

  // Writes operands and operators, each followed by a space.
  template <class... Parts>
  void Write(const Parts&... parts) {
    (Put(m_contents.back(), parts), ...);
  }

  // These give the name of a resource, with a slash. Empty: there is nothing to draw.
  std::string AddSpotColor(std::string_view name, const Cmyk& fullTint);
  enum class Ramp { Colors, Opacities };  // Opacities: as greys, for a mask
  // An oval gradient is written as circles: the caller sets the matrix of GradientPoints::GetCircles before it.
  std::string AddShading(const CZR_VyrnGradient& gradient, Ramp ramp);
  std::string AddImage(const CZR_Image& image);  // fills the unit square, with its first row at the top
  std::string AddImage(const Picture& picture);  // written once for all objects that share it
  std::string AddOpacity(double stroke, double fill);

  // What is written between BeginForm and EndGroup or EndMask becomes an object of its own, which
  // draws only within the box.
  void BeginForm() { m_contents.emplace_back(); }
  std::string EndGroup(const CZR_DoubleRect& box);  // draw it by "Do"
  std::string EndMask(const CZR_DoubleRect& box);   // set it by "gs": what follows is seen where the mask is bright

 private:
  struct Reference {
    std::size_t number;
  };
  struct Resources {
    std::string_view key, prefix;
    std::vector<Reference> objects{};
    std::unordered_map<std::size_t, std::size_t> places{};  // from the objects' numbers to places, which begin at 1

    std::string Add(Reference object);  // adds each object only once
  };

  static void Put(std::string& to, std::string_view word);
  static void Put(std::string& to, double number);
  static void Put(std::string& to, Point at);
  static void Put(std::string& to, std::span<const double> array);
  static void Put(std::string& to, const CZR_DoubleRect& box);
  static void Put(std::string& to, const CZR_Matrix& matrix);
  static void Put(std::string& to, const CZR_Color& color);
  static void Put(std::string& to, Reference object);
  template <class... Parts>
  static std::string Join(const Parts&... parts) {
    std::string text;
    (Put(text, parts), ...);
    return text;
  }

  Reference Reserve();
  Reference WriteObject(Reference object, std::initializer_list<std::string_view> pieces);
  Reference AddObject(std::string_view value);  // equal objects are written once
  Reference AddStream(std::string_view entries, std::string_view filter, std::string_view bytes);
  Reference AddDeflated(std::string_view entries, std::string_view bytes);
  std::string ListResources(std::string_view content) const;
  Reference EndForm(const CZR_DoubleRect& box, std::string_view groupEntries);
  void Emit(std::string_view bytes);

  AtomicFile m_file;
  std::size_t m_size = 0;
  std::vector<std::size_t> m_offsets;      // where each object begins in the file, from object 1 on
  std::vector<std::string> m_contents{1};  // of the page, and of the forms that are open
  Resources m_colorSpaces{"/ColorSpace", "/CS"}, m_shadings{"/Shading", "/SH"}, m_states{"/ExtGState", "/GS"},
      m_forms{"/XObject", "/Fm"};
  std::map<std::pair<double, double>, std::string> m_opacities;
  std::map<const Picture*, std::string> m_pictures;
  std::unordered_map<std::string, Reference> m_known;  // objects by their text, and small masks by what they draw
};
