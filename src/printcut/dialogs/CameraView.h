// What a camera sees of a mark, under a crosshair. Any self-drawn view of a layout can be one.
#pragma once

#include <mutex>

#include "printcut/Camera.h"
#include "ui/controls/Control.h"

class CameraView : public CZR_Control, public ViewClient {
 public:
  ~CameraView() override { StopCamera(); }

  // Live: the crosshair stays in the middle. False: that camera cannot be had.
  bool StartCamera(std::string_view name);
  void StopCamera();

  // Still: the crosshair begins on the strongest corner, and the user moves it. An empty picture shows nothing.
  void SetPicture(CZR_Image picture);
  void MoveCrosshair(Point by);      // in the picture's pixels
  Point GetCrosshairOffset() const;  // from the middle, in the picture's pixels

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseDown(const MouseEvent& event) override;
  bool WantsFocus() const override { return false; }

 private:
  struct Newest {  // the newest frame, on its way to the main thread
    std::mutex mutex;
    std::optional<CZR_Image> frame;
    CameraView* view = nullptr;  // the main thread's
  };

  void ShowPicture(CZR_Image picture);
  Point GetMiddle() const { return CZR_DoubleRect(m_picture.GetRect()).Center(); }
  double GetZoom() const;
  Point GetOrigin() const { return CZR_DoubleRect(GetClientRect()).Center() - GetMiddle() * GetZoom(); }

  CZR_Image m_picture;
  Point m_crosshair{};
  std::shared_ptr<Newest> m_newest;
  std::unique_ptr<Camera> m_camera;
};
