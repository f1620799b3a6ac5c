// The jog pad: four arrows that move a cutter's head, around a button that confirms where it is. Its code in layouts is
// "uDir": any CZRNS_ view, 100 to 160 wide and as high.
#pragma once

#include "core/events/Event.h"
#include "cutting/devices/VyrnDevice.h"
#include "ui/controls/Control.h"

enum class PadEvent { Center, Report, Left, Right, Up, Down };  // Report: see ReportPosition

// The device must outlive the pad, or be taken from it with SetDevice(nullptr).
class CZR_VyrnControlBladeMover : public CZR_Control, public ViewClient {
 public:
  enum Mode { Plain, Cut, Ok, Forward };  // Cut and Ok show a centre; Forward: the arrows only fire m_OnForward

  CZR_VyrnControlBladeMover() = default;
  explicit CZR_VyrnControlBladeMover(CZR_VyrnDevice& device) { SetDevice(&device); }
  ~CZR_VyrnControlBladeMover() override { Release(false); }

  void SetDevice(CZR_VyrnDevice* device, std::optional<PadKind> kind = {});  // no kind: that of the device's cutter
  void SetPadMode(Mode mode);
  Mode GetPadMode() const { return m_mode; }
  void EnablePad(bool enabled);
  // Asked before each click and arrow key, to connect for example. False drops it.
  void SetClickFilter(std::function<bool()> filter) { m_filter = std::move(filter); }
  void ReportPosition();           // fires Report, unless the mode is Plain or a cutter that is asked does not answer
  void Stop() { Release(false); }  // stops a running head; call it before the device is closed

  // The head is at the device's GetHead. Handlers may end the dialog.
  TZR_Event<PadEvent> m_OnPosition, m_OnForward;

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnKeyUp(const KeyEvent& event) override;
  void OnFocusLost() override { Release(false); }

 private:
  bool HasCenter() const { return m_mode == Cut || m_mode == Ok; }
  bool IsLive() const { return m_device && m_isEnabled; }
  std::optional<PadEvent> HitTest(Point at) const;
  void Press(PadEvent button, JogStep step, bool byMouse);
  void PressCenter();
  void PressArrow(PadEvent arrow, JogStep step);
  void Release(bool byMouse);
  bool BeginDeviceJob();
  bool LearnPosition();

  CZR_VyrnDevice* m_device = nullptr;
  PadKind m_kind = PadKind::Hpgl;
  Mode m_mode = Plain;
  std::function<bool()> m_filter;
  std::optional<PadEvent> m_pressed;
  bool m_isEnabled = true, m_isRunning = false, m_hasJob = false;
};
