// The pixels of image objects and patterns. A picture never changes, and several objects share it. Its file
// stays in the assets folder until the program ends, since undo steps name it. The smaller copies for the
// screen are made with it.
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
  bool fullResolution = false;  // for output: reads the file where the copies for the screen are too coarse
};

// All functions may be called on any thread.
class Picture {
 public:
  class Decoded;

  // Null: it is no picture. JPEG and PNG files are kept byte for byte unless they are cropped; all others become PNG.
  static PicturePtr FromBytes(Bytes file, const CZR_Rect* crop = nullptr);
  static PicturePtr FromFile(const CZR_Path& file, const CZR_Rect* crop = nullptr);
  static PicturePtr FromImage(const CZR_Image& image, const CZR_Rect* crop = nullptr);
  static PicturePtr ForPreview(const CZR_Image& image);  // has no file, and can only be painted
  // Opens a file that GetFile named, in this run of the program or in one that was killed.
  static PicturePtr FromWorkingFile(const CZR_Path& file);
  static const PicturePtr& Placeholder();  // one pale pixel, shown for a missing picture

  long GetWidth() const { return m_width; }
  long GetHeight() const { return m_height; }
  CZR_Point<long> GetResolution() const { return m_resolution; }  // dots an inch
  bool HasHoles() const;                                          // true: some pixels may be transparent
  bool IsJpeg() const { return m_isJpeg; }
  const CZR_Path& GetFile() const { return m_file; }

  std::optional<Bytes> ReadBytes() const;       // the bytes of its file
  std::optional<Bytes> ReadPlainBytes() const;  // for other programs: a JPEG or PNG that all of them show alike
  std::optional<CZR_Image> Decode() const;      // all pixels, not premultiplied

  void Paint(CZR_DrawContext& context, const CZR_Matrix& fromPixels, const PicturePaint& how = {}) const;

 private:
  struct Level {  // a copy for the screen, as cairo has it
    long width = 0, height = 0;
    std::unique_ptr<std::uint32_t[]> pixels{};

    static Level Make(long width, long height);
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
  Bytes m_unwritten;            // the file's bytes, if the disk did not take them
  std::vector<Level> m_levels;  // each half as large as the one before; a huge picture lacks the largest ones
};

// Keeps what was read from files for one context, for the next ones, when a page is painted in
// bands. Use it on one thread.
class Picture::Decoded {
 public:
  Decoded() = default;
  Decoded(Decoded&&) = default;

  // The Decoded must outlive the painting, and the pictures must outlive the Decoded.
  void Serve(CZR_DrawContext& context);

 private:
  friend class Picture;
  std::map<const Picture*, Level> m_levels;
};
