/*
 * Gathers a whole job in a file and hands it over only in Finish. For a plot file, committing the
 * AtomicFile is all there is to it; for a printer queue, the file is a temporary spool that is
 * committed first and then given to lp. Both openers check that the file is open before they
 * return a transport.
 */
#include "cutting/transports/Openers.h"

#include <cerrno>

#include "core/files/AtomicFile.h"
#include "core/platform/RunProgram.h"

using namespace std::chrono_literals;

namespace {

class FileTransport : public Transport {
 public:
  explicit FileTransport(const CZR_Path& file) : m_file(file) {}

  bool IsOpen() const { return m_file.IsOpen(); }
  Medium GetMedium() const override { return Medium::Spool; }
  // Takes all bytes at once and ignores the wait, so a caller learns of a failure only from
  // Finish.
  std::optional<std::size_t> Write(std::string_view bytes, std::chrono::milliseconds) override {
    m_file.Write(bytes);
    return bytes.size();
  }
  std::optional<std::size_t> Read(std::span<char>, std::chrono::milliseconds) override { return std::nullopt; }
  WriteResult Finish() override { return m_file.Commit(); }

 protected:
  AtomicFile m_file;
};

class QueueTransport : public FileTransport {
 public:
  QueueTransport(const CZR_String& name, const CZR_Path& spool) : FileTransport(spool), m_name(name), m_spool(spool) {}
  // The spool file goes with the transport, whether the job was finished or dropped.
  ~QueueTransport() override { m_spool.DeleteFile(); }

  WriteResult Finish() override {
    // The commit must come first, because lp opens the spool file by its path.
    if (const WriteResult spooled = m_file.Commit(false); !spooled) return spooled;
    const auto result = ZR_RunProgram({"lp", "-d", m_name, "-o", "raw", "-t", "Zandrel", m_spool.GetPath()}, 60s);
    // No result and a non-zero exit status both become EIO. Success means that the queue has
    // accepted the job, not that it has been cut.
    return {result && result->status == 0 ? 0 : EIO};
  }

 private:
  CZR_String m_name;
  CZR_Path m_spool;
};

OpenedPort Unwritable(const CZR_Path& file, const WriteResult& why) {
  return {.problem = {.reason = PortProblem::Unwritable, .port = file.GetPath(), .file = why}};
}

}  // namespace

OpenedPort ZR_OpenPlotFile(const CZR_Path& file) {
  if (file.IsEmpty()) return Unwritable(file, {ENOENT});
  auto transport = std::make_unique<FileTransport>(file);
  // Nothing has been written yet; Finish is called here for the error that tells why the file is
  // not open.
  if (!transport->IsOpen()) return Unwritable(file, transport->Finish());
  return {.transport = std::move(transport), .label = file.GetPath(), .ifLost = PortProblem::Unwritable};
}

OpenedPort ZR_OpenQueue(const CZR_String& name) {
  if (name.empty()) return OpenedPort::Failed(PortProblem::NotFound, {});
  const CZR_Path spool = CZR_Path().SetInTemporaryFolder("Cut.plt");
  auto transport = std::make_unique<QueueTransport>(name, spool);
  if (!transport->IsOpen()) return Unwritable(spool, transport->Finish());
  return {.transport = std::move(transport), .label = name, .ifLost = PortProblem::Refused};
}

std::vector<CZR_String> ZR_ListQueues() {
  // lpstat -e prints one queue name per line. If it fails, the list is empty, just as when there
  // are no queues.
  const auto result = ZR_RunProgram({"lpstat", "-e"}, 5s);
  return result && result->status == 0 ? result->output.Split("\n") : std::vector<CZR_String>();
}
