// A view that shows a picture, an icon or a colour.
#pragma once

#include <variant>

#include "core/events/Event.h"
#include "draw/Icon.h"
#include "draw/Image.h"
#include "ui/controls/Control.h"

enum class ImageFit { ShrinkOnly, Fit };  // Fit: small pictures grow

class CZR_ControlImage : public CZR_Control, public ViewClient {
 public:
  void SetImage(const CZR_Image& image, ImageFit fit = ImageFit::ShrinkOnly);  // centred on the background colour
  void SetIconImage(const CZR_Icon& icon);                                     // without a background
  void SetSolidColor(const CZR_Color& color);
  void SetBackgroundColor(const CZR_Color& color) { m_background = color; }  // for the next picture
  void Clear();

  // Where a picture of that size would be shown.
  CZR_Rect ComputeImageRect(long width, long height, ImageFit fit) const;

  TZR_Event<CZR_ControlImage&> m_OnClick;

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseDown(const MouseEvent&) override { m_OnClick.Fire(*this); }
  bool WantsFocus() const override { return false; }

 protected:
  virtual void PaintBackground(CZR_DrawContext& context, const CZR_Rect& dirty) const;

 private:
  struct Picture {
    const CZR_Image& ForSize(long width, long height);

    CZR_Image image{};
    ImageFit fit = ImageFit::ShrinkOnly;
    CZR_Color background{};
    CZR_Image small{};  // a large image as it was last shown, shrunk
  };
  std::variant<std::monostate, Picture, CZR_Icon, CZR_Color> m_shown{};
  CZR_Color m_background{};  // black
};
using CZR_ControlPicture = CZR_ControlImage;
