// Asks the system not to sleep, through the command that holds such a lock as long as what it runs.
#include <QProcess>

#include "ui/Peer.h"

CZRNS_StayAwake_Impl::CZRNS_StayAwake_Impl(const char* why) : m_holder(std::make_unique<QProcess>()) {
  // `cat` ends when this program does, even by a crash, and the lock with it. "sleep" alone would not keep a closed lid
  // from it.
  m_holder->start("systemd-inhibit",
                  {"--what=idle:sleep:handle-lid-switch", "--who=Zandrel", QString("--why=") + why, "cat"});
}

CZRNS_StayAwake_Impl::~CZRNS_StayAwake_Impl() {
  m_holder->closeWriteChannel();
  m_holder->waitForFinished(1000);
}
