// The one way to paint: a picture in memory, or somebody else's cairo context (a view, a list cell, a printed page).
#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "core/color/Color.h"
#include "draw/FontInfo.h"
#include "geometry/Point.h"

class CZR_Icon;
class CZR_Image;
class CZR_Matrix;
class CZR_Path;
class CZR_VyrnGradient;
typedef struct _cairo cairo_t;
typedef struct _cairo_pattern cairo_pattern_t;

// A colour to paint with. A packed one is 0x00BBGGRR; its top byte is ignored.
struct DrawColor : Rgb {
  constexpr DrawColor(std::uint32_t packed)
      : Rgb{(packed & 255) / 255.0, (packed >> 8 & 255) / 255.0, (packed >> 16 & 255) / 255.0} {}
  constexpr DrawColor(const Rgb& color) : Rgb(color) {}
  DrawColor(const CZR_Color& color) : Rgb(color.GetRGB()) {}
};

// Argb: transparent at first, for pictures that are saved or read. Rgb: opaque, black at first, for the screen.
// Mask: alpha alone, a byte a pixel.
enum class SurfaceKind { Argb, Rgb, Mask };

enum class TextAlign { Left, Center, Right };

struct PatternDeleter {
  void operator()(cairo_pattern_t* pattern) const;
};
using DrawPattern = std::unique_ptr<cairo_pattern_t, PatternDeleter>;

// Use it from one thread at a time; several contexts may paint at once. Without a surface nothing is painted. Fills are
// even-odd until SetFillRule says otherwise.
class CZR_DrawContext {
 public:
  explicit CZR_DrawContext(cairo_t* target = nullptr);  // keeps a reference to `target`

  // Makes a picture of that size, from 1 to 32767. If size, kind and scale are as before, the old picture stays. False:
  // there is no memory for it. With a device scale of 2, a unit is two pixels wide.
  bool CreateSurface(long width, long height, SurfaceKind kind, double deviceScale = 1);
  void ReleaseSurface() { m_cairo.reset(); }
  bool HasSurface() const { return m_cairo != nullptr; }
  CZR_Rect GetRect() const { return {0, 0, m_width, m_height}; }           // empty over somebody else's context
  cairo_t* GetCairo() const { return m_cairo ? m_cairo.get() : Inert(); }  // never null

  // The zoom at which objects are painted: markers and hairlines divide by it to keep their size.
  double GetScale() const { return m_scale; }
  void SetScale(double scale) { m_scale = scale; }
  double GetDeviceScale() const;  // the pixels in a point

  // Pixels, row by row, GetStride() bytes apart: blue, green, red, premultiplied alpha; a byte for a mask. Null over
  // somebody else's context. Flush before reading, MarkDirty after writing.
  std::uint8_t* GetPixelData() const;
  long GetStride() const;
  long GetPixelWidth() const;
  long GetPixelHeight() const;
  int GetBitsPerPixel() const;
  void Flush() const;
  void MarkDirty();

  void Save();
  void Restore();
  void Translate(double dx, double dy);
  void Scale(double sx, double sy);
  void Rotate(double degrees);
  void Transform(const CZR_Matrix& matrix);
  void SetFillRule(int rule);  // 0 winding, 1 even-odd; there are no others
  void SetOperator(int mode);  // 0, the only mode: colours go over what is there, even if cairo was told otherwise
  void SetLineWidth(double width);
  void SetLineCap(int cap);    // 0 butt, 1 round, 2 square
  void SetLineJoin(int join);  // 0 miter, 1 round, 2 bevel
  void SetMiterLimit(double limit);
  void SetDash(std::span<const double> lengths);
  void SetDashStyle(int style);  // 0 solid, 1 short dashes; there are no others
  void SetGray(int level);       // 0..255
  void SetColor(const DrawColor& color);
  void SetColorAlpha(const DrawColor& color, double alpha);

  void MoveTo(double x, double y);
  void LineTo(double x, double y);
  void CurveTo(double x1, double y1, double x2, double y2, double x3, double y3);
  void ClosePath();
  void ClearPath();
  void AddRectangle(double x, double y, double width, double height);
  void AddRectangle(const CZR_DoubleRect& rect) { AddRectangle(rect.left, rect.top, rect.Width(), rect.Height()); }
  void AddCircle(double x, double y, double radius);
  void AddTriangle(const CZR_Rect& rect, bool pointsRight);

  // Painting clears the path, unless it is kept.
  void Stroke(bool keep = false);
  void Fill(bool keep = false);
  // asMask: each colour counts by its luminance, not by its opacity.
  void FillGradient(const CZR_VyrnGradient& gradient, double opacity = 1, bool keep = false, bool asMask = false);
  void Clip(bool keep = false);
  void BeginClip(bool keep = false);  // until EndClip
  void EndClip() { Restore(); }
  void ClipRect(double x, double y, double width, double height);
  void PushGroup();
  DrawPattern PopGroup();
  void PopGroupAndMask(DrawPattern mask);

  void FillAll(const DrawColor& color);
  void FillAllReplace(const DrawColor& color, double alpha);  // replaces what was there, also where it is transparent
  void Clear();                                               // to transparent black
  void StrokeRect(const CZR_DoubleRect& rect, const DrawColor& color);
  void FillRect(const CZR_DoubleRect& rect, const DrawColor& color);
  void FillRectBlend(const CZR_DoubleRect& rect, const DrawColor& color, double alpha);
  void FillRoundRect(const CZR_DoubleRect& rect, const DrawColor& color, double radius);
  void DrawBevelFrame(const CZR_Rect& rect);  // sunken, two pixels wide

  // UTF-8 on a baseline, in the current colour. Save and Restore keep the font; the standard one has size 12.
  void SelectFont(const CZR_FontInfo& font);
  void DrawText(std::string_view text, double x, double y);
  void DrawTextAligned(std::string_view text, const CZR_DoubleRect& rect, TextAlign align);  // on its bottom edge
  std::optional<CZR_Point<long>> MeasureText(std::string_view text) const;  // of the text's ink; none before SelectFont

  // Puts a picture's pixels in place of what is there. Its top left one comes to x, y, in pixels; what
  // lies outside is left out.
  void PutImage(const CZR_Image& image, long x, long y, bool bottomUp = false);
  void DrawImage(const CZR_Image& image, const CZR_DoubleRect& rect);  // blended, scaled to fill the rectangle
  void DrawIcon(const CZR_Icon& icon, const CZR_DoubleRect& rect);
  CZR_Image CreateImage() const;             // from a mask it is a grey picture
  void CopyToImage(CZR_Image& image) const;  // premultiplied; the image keeps its resolution
  void SetResolution(double x, double y);    // for pictures that are saved, in dots an inch; 96 at first
  bool SavePng(const CZR_Path& path) const;
  CZR_Image CreateScaledImage(long width, long height) const;  // the largest that fits, in proportion, sharpened
  bool SaveScaledPng(const CZR_Path& path, long width, long height) const;  // the largest that fits, sharpened

  // Paints this picture on another context, with its top left corner at x, y there.
  void DrawTo(CZR_DrawContext& target, double x, double y) { DrawToAlpha(target, x, y, 1); }
  void DrawToAlpha(CZR_DrawContext& target, double x, double y, double alpha);
  void BlitTo(CZR_DrawContext& target, double toX, double toY, double fromX, double fromY, double width, double height);
  void BlitRectTo(const CZR_Rect* source, CZR_DrawContext& target, const CZR_Rect* destination);  // null: all of it

 private:
  struct CairoDeleter {
    void operator()(cairo_t* cairo) const;
  };
  static cairo_t* Inert();
  void PaintAll(const DrawColor& color, double alpha, int cairoOperator);
  void StrokeLines(std::initializer_list<Point> points, double gray);

  std::unique_ptr<cairo_t, CairoDeleter> m_cairo;
  long m_width = 0, m_height = 0;
  SurfaceKind m_kind = SurfaceKind::Argb;
  double m_deviceScale = 1, m_scale = 1;
  Point m_resolution{96, 96};
};
