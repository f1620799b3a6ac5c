// The pixels of image objects and patterns. A picture never changes, and is shared: its file lies in the assets folder
// until the run is over, since undo steps name it, and what the screen shows of it is made when it is made.
#pragma once

#include <map>
#include <memory>

#include "draw/Image.h"

class CZR_DrawContext;
class CZR_Matrix;
class Picture;
using PicturePtr = std::shared_ptr<const Picture>;

struct PicturePaint {
  double opacity = 1;
  bool fullResolution = false;  // for output: from the file, where the pixels for the screen are too few
};

// All of it may be called on any thread.
class Picture {
 public:
  class Decoded;

  // Null: it is no picture. JPEG and PNG bytes are kept as they are, unless they are cropped; all else becomes PNG.
  static PicturePtr FromBytes(Bytes file, const CZR_Rect* crop = nullptr);
  static PicturePtr FromFile(const CZR_Path& file, const CZR_Rect* crop = nullptr);
  static PicturePtr FromImage(const CZR_Image& image, const CZR_Rect* crop = nullptr);
  static PicturePtr ForPreview(const CZR_Image& image);  // without a file: it can only be painted
  // By what GetFile gave, in this run or in one that was killed.
  static PicturePtr FromWorkingFile(const CZR_Path& file);
  static const PicturePtr& Placeholder();  // one pale pixel, for a picture that is missing

  long GetWidth() const { return m_width; }
  long GetHeight() const { return m_height; }
  CZR_Point<long> GetResolution() const { return m_resolution; }  // dots an inch
  bool HasHoles() const;  // it is transparent somewhere: many opaque ones could be
  bool IsJpeg() const { return m_isJpeg; }
  const CZR_Path& GetFile() const { return m_file; }

  std::optional<Bytes> ReadBytes() const;       // of its file
  std::optional<Bytes> ReadPlainBytes() const;  // for other programs: JPEG or PNG that needs no turning or converting
  std::optional<CZR_Image> Decode() const;      // all its pixels, not premultiplied

  void Paint(CZR_DrawContext& context, const CZR_Matrix& fromPixels, const PicturePaint& how = {}) const;

 private:
  struct Level {  // as cairo has them
    long width = 0, height = 0;
    std::unique_ptr<std::uint32_t[]> pixels{};

    static Level From(const CZR_Image& image);
    Level Halved() const;
  };

  explicit Picture(const CZR_Image& image);
  static PicturePtr Store(const CZR_Image& image, Bytes file, bool isPlain);
  void PaintLevel(const Level& level, CZR_DrawContext& context, const CZR_Matrix& fromPixels,
                  const PicturePaint& how) const;

  long m_width, m_height;
  CZR_Point<long> m_resolution;
  bool m_isOpaque, m_isJpeg = false, m_isPlain = true;
  CZR_Path m_file;
  Bytes m_unwritten;            // the file, when the disk did not take it
  std::vector<Level> m_levels;  // each half as large as the one before; of a huge picture the first ones are left out
};

// For painting in bands, on one thread: what was read from files for one context serves the next ones, too.
class Picture::Decoded {
 public:
  Decoded() = default;
  Decoded(Decoded&&) = default;

  void Serve(CZR_DrawContext& context);  // it must outlast that, and the pictures must outlast it

 private:
  friend class Picture;
  std::map<const Picture*, Level> m_levels;
};
