// What speaks to one cutter: jobs on a worker, and single commands for the dialogs that drive its head.
#pragma once

#include "cutting/commands/VyrnCommandBuilder.h"
#include "cutting/devices/Output.h"
#include "cutting/devices/Placement.h"
#include "cutting/jobs/VyrnCutJobList.h"

class CZR_VyrnDocument;

// Why a job or a command has failed. DeviceMessages.cpp has the texts.
namespace DeviceError {
enum : long {
  None = 0,
  CannotStart = 1,
  NotReady = 3,
  AsksForMat = 4,
  NoPosition = 5,
  Cancelled = 6,
  NotFound = 19,  // the device, or it was lost during the job: see GetPortProblem
  NothingToCut = 22,
  MarksNotFound = 28,
  MarksRefused = 29,
  CannotOpen = 30,
  BadResolution = 100,
  BadCoordinates,
  FileOnly,
  NoAnswer,         // the cutter has not answered, or has answered something else
  CancelledWithin,  // a command: the cutter has taken a part of it, and waits for the rest
};
}

struct CutRequest {
  const CZR_VyrnDocument& document;
  const CZR_VyrnCutJobList& jobs;
  std::size_t job = 0;
  std::optional<CZR_Path> file{};     // in place of the port
  const BuiltMarks* marks = nullptr;  // print and cut
  RegMarkCorrection correction{};     // where the marks were measured beforehand
  bool onlyShows = false;             // the laser pointer shows the outlines
  bool mayMirror = true;              // as the plan says; never what follows a print
  bool continuesSheet = false;        // the job before has left the sheet in place, which is then fed past both jobs
};

enum class JogDirection { Up, Down, Left, Right };  // more y, less y, more x, less x
enum class HeadAtEnd { InPlace, Home, AsOrigin };   // AsOrigin: it stays in place, and later jobs count from there

// How a Silhouette looks for its marks.
struct MarkScanOptions {
  bool startsAtHead = false;  // the user has put the head on the first mark
  bool triesAgain = false;    // a scan that fails is tried again from other places
  bool isByOrigin = false;    // the cutter is told where the first mark lies, and finds the mark itself
  bool keepsFeed = false;     // then: the direction of the feed is not set anew
};

class CZR_VyrnDevice {
 public:
  explicit CZR_VyrnDevice(CZR_VyrnCutter& cutter) : m_cutter(cutter), m_settings(cutter.GetSettings()) {}
  CZR_VyrnDevice(const CZR_VyrnDevice&) = delete;
  CZR_VyrnDevice& operator=(const CZR_VyrnDevice&) = delete;
  virtual ~CZR_VyrnDevice() = default;

  // The device was made for the model that this cutter had at the time.
  CZR_VyrnCutter& GetCutter() const { return m_cutter; }
  virtual const char* GetFileExtension() const { return "plt"; }

  // These open the port, unless it is open, and close it. False: see GetError.
  virtual bool CutJob(const CutRequest& request, CZR_VyrnProgress& progress) = 0;
  virtual bool TestConnection(CZR_VyrnProgress&) { return false; }
  virtual bool TestCut(CZR_VyrnProgress&) { return false; }  // with the first tool
  virtual void KeepPlan(const CutPlan&) {}  // after a job: lasers begin new projects with the plan of the last one
  // Moves the head around all jobs with the tool up, so that the user sees where they will lie.
  virtual bool AreaTest(const CZR_VyrnDocument&, const CZR_VyrnCutJobList&, CZR_VyrnProgress&) { return false; }

  // Reads and keeps the firmware; false: the file has none for this cutter.
  virtual bool ReadFirmwareFile(const CZR_Path&) { return false; }
  virtual bool SendFirmware() { return false; }  // on the open line

  virtual bool MovesMat() const { return false; }
  // Loads the mat, or ejects it where the cutter has one command for both.
  virtual bool LoadMat(CZR_VyrnProgress&) { return false; }
  virtual bool FeedOutMat(CZR_VyrnProgress&) { return false; }
  virtual void SetMatLoaded(bool) {}  // as the user says

  // Driving the head, between Connect and Close. The document's mat is needed for marks.
  bool Connect(const CZR_VyrnDocument* document, const CZR_VyrnProgress* progress = nullptr);
  bool IsConnected() const { return m_output && m_output->IsOk(); }
  bool Close();               // false: not all has arrived. Without Close, what is not yet sent is dropped
  virtual void BeginJob() {}  // moves begin a job by themselves
  virtual void EndJob(HeadAtEnd) {}
  virtual void Jog(JogDirection, JogStep) {}
  virtual bool BeginContinuousMove(JogDirection, JogStep) { return false; }  // false: it only jogs
  virtual void EndContinuousMove() {}
  virtual bool CheckMachineReady() { return IsConnected(); }  // the line stays open
  virtual bool QueryPosition() { return false; }              // GetHead is then as the cutter has told it
  virtual void SetPointer(bool /*on*/, bool /*takesBladesPlace*/ = false) {}
  virtual void SendSensorOffset(Steps) {}  // calibrates a Trelwick: from the blade to the sensor for marks
  virtual void MoveTo(Steps) {}
  virtual void TestMoveTo(Steps, bool /*isDown*/) {}  // as a job of its own, whose end is waited for
  virtual void MovePointerTo(Steps at) { MoveTo(at + GetPointerShift()); }
  virtual Steps GetPointerShift() const { return {}; }  // what MovePointerTo adds to a place
  // The way to the head from a point of a job that follows the marks.
  virtual Steps GetJobShift(const BuiltMarks& marks) const;
  virtual void SendReset() {}  // puts the origin back
  // Sends an empty command, each second while the user drives the head: some cutters close a line that is silent.
  virtual void SendTerminator() {}
  virtual std::optional<Steps> DrawCrosshair() { return {}; }  // for calibrating; gives its centre
  virtual bool ScansWithJob() const { return false; }          // false: the marks are found beforehand, by the next two
  virtual bool StartMarkScan(const BuiltMarks&, CZR_VyrnProgress&) { return false; }
  // Comes after StartMarkScan, for cutters that tell where they found the marks: steps in the page's directions.
  virtual std::optional<Corners> ReadMarks(CZR_VyrnProgress&) { return {}; }
  void SetMarkScanOptions(const MarkScanOptions& options) { m_markScan = options; }
  Steps GetHead() const { return m_head; }
  Point GetPosition() const;  // inches from the origin that the user has set

  long GetError() const { return m_error; }
  const PortProblem& GetPortProblem() const { return m_problem; }

  // Tests put in a stand-in for the port.
  using Opener = std::function<OpenedPort()>;
  void SetOpener(Opener opener) { m_opener = std::move(opener); }

 protected:
  struct PreparedJob {
    const CutRequest& request;
    CutFrame frame;
    CZR_VyrnCommandBuilder builder;  // in order, and mirrored
    Placement placement{};
    bool mirrorsX = false, mirrorsY = false;  // along the device's axes

    const CZR_VyrnCutterSettingsToolData& GetFirstTool() const;
  };

  virtual WritePolicy GetWritePolicy() const { return {}; }
  virtual BuilderRules GetBuilderRules() const { return BuilderRules::For(m_settings); }
  virtual Steps PlaceForRegMarks(const BuiltMarks&, const CutFrame&) const { return {}; }
  virtual void OnPortOpened() {}
  virtual void OnConnected() {}  // after that, for moves by hand

  // The start of every job: nothing is sent unless all of it can be. None: see GetError.
  std::optional<PreparedJob> Prepare(const CutRequest& request, CZR_VyrnProgress& progress);
  Placement Place(const CZR_DoubleRect& bounds, const CutFrame& frame, CutMode mode, const CopyGrid& copies,
                  const BuiltMarks* marks) const;
  bool Open(const std::optional<CZR_Path>& file, const CZR_VyrnProgress* progress, std::string_view log = {});
  bool Fail(long error);      // drops the line; false
  bool SetError(long error);  // keeps the line; false. Cancel counts before it, here and below
  bool Abort(long error);     // nothing more is sent, and Close fails with it; false
  // Lets the user cancel a talk on the open line.
  template <class Talk>
  auto Watching(const CZR_VyrnProgress& progress, Talk talk) -> decltype(talk()) {
    if (!m_output) return {};
    m_output->SetProgress(&progress);
    const auto result = talk();
    m_output->SetProgress(nullptr);
    return result;
  }
  bool FailOnPort(const PortProblem& problem);

  CZR_VyrnCutter& m_cutter;
  CZR_VyrnCutterSettings& m_settings;
  DocumentMat m_mat;
  CZR_LogFile m_log;
  std::optional<Output> m_output;
  Steps m_head;
  MarkScanOptions m_markScan;

 private:
  long m_error = DeviceError::None;
  long m_abortion = DeviceError::Cancelled;  // why the line was stopped
  PortProblem m_problem;
  Opener m_opener;
};
