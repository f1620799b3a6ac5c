// The window in which weeding lines are laid through a border around the artwork.
#pragma once

#include "canvas/preview/KeptPreview.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/HtmlView.h"

class CZR_VyrnControlWeedPreview : public LinePreview {
 public:
  explicit CZR_VyrnControlWeedPreview(CZR_VyrnObjectWeedBox& box) : m_box(box) {}

  CZR_VyrnWeedLine::Type type = CZR_VyrnWeedLine::Normal;  // of the next line
  bool isHorizontal = true;

 private:
  Guide OnPress(Point inches) override;
  void OnRelease(Point inches) override { m_box.AddLine(type, isHorizontal, inches); }
  void DrawLive(CZR_DrawContext& context) override;

  CZR_VyrnObjectWeedBox& m_box;
};

class CZR_VyrnWeedDialog : public FieldsDialog {
 public:
  CZR_VyrnWeedDialog(std::vector<const CZR_VyrnObject*> objects, Unit unit);
  bool Run();
  const CZR_VyrnObjectWeedBox& GetWeedBox() const { return m_box; }

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void OnValueChanged(Code code) override;

  std::vector<const CZR_VyrnObject*> m_objects;
  CZR_VyrnObjectWeedBox m_box;
  CZR_VyrnControlWeedPreview m_preview{m_box};
  HtmlView m_hints;
  double m_offset;  // inches
  bool m_hasBorder = true;
  int m_mode = 0;
};
