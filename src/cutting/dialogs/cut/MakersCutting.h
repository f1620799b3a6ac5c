// What the cut dialog does for some makers alone.
#pragma once

#include "cutting/dialogs/CutSession.h"
#include "cutting/dialogs/jog/ControllerDialog.h"
#include "ui/controls/ControlDropList.h"

// An eclips cuts from where its head is. With CutMode::Origin the user moves the blade to that place, and with
// CutMode::Center the dot of its laser. With CutMode::Wysiwyg the head stays at home.
class EclipsHead {
 public:
  explicit EclipsHead(CutSession& session) : m_session(session) {}
  bool IsSecond() const { return m_session.cutter.GetTraits().pad == PadKind::Eclips2; }  // the newer generation

  CutMode GetMode() const { return m_mode; }
  bool SetMode(CutMode mode);  // false: it cannot be reached, and the user was told
  void MoveMat(bool loads);
  bool GoTo(Point inches);  // on the page; false: that is off the mat

 private:
  bool CheckMat(CZR_VyrnDevice& device);

  CutSession& m_session;
  CutMode m_mode = CutMode::Wysiwyg;
  bool m_hasMat = false;
};

// The user brings the blade over a scrap, where a triangle is cut.
class CZR_VyrnSilhouetteTestCutDialog : public ControllerDialog {
 public:
  explicit CZR_VyrnSilhouetteTestCutDialog(CZR_VyrnDevice& device) : ControllerDialog(device, "") {}
  void Run(const CZR_VyrnDocument& document);

 private:
  void SetupControls() override { m_pad.SetPadMode(CZR_VyrnControlBladeMover::Cut); }
  void OnPadPosition(PadEvent event) override;
};

void ZR_CutTestShape(CZR_VyrnDevice& device);  // where the head is; the user is told what goes wrong

// Asks how an eCraft cuts a sheet of paper. In stock: no command opens it yet.
class CZR_VyrnEcraftPaperModeDialog : public CZR_Dialog {
 public:
  struct Chosen {
    EcraftValues::Lines lines;
    EcraftValues::Paper paper;
    long passes;  // how often each line is cut
  };
  std::optional<Chosen> Run();  // none: cancelled
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;

  CZR_ControlDropList m_lines, m_paper, m_passes;
  std::optional<Chosen> m_chosen;
};
