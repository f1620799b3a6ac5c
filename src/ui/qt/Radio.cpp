// Bluetooth through Qt: a module of its own, see LateRadio.h.
#include "cutting/transports/Radio.h"

#include <QBluetoothDeviceDiscoveryAgent>
#include <QBluetoothLocalDevice>
#include <QBluetoothSocket>
#include <QLowEnergyController>

namespace {

using Agent = QBluetoothDeviceDiscoveryAgent;

QBluetoothAddress AddressOf(const CZR_VyrnDevicePort& port) {
  return QBluetoothAddress(QString::fromStdString(port.path));
}
QByteArray ToArray(std::string_view bytes) { return {bytes.data(), qsizetype(bytes.size())}; }
std::string_view ToText(const QByteArray& bytes) { return {bytes.data(), std::size_t(bytes.size())}; }

// In each of these, the listener is the last member: it goes first, and nothing is told while the others end.
class QtScan {
 public:
  QtScan(PortKind kind, std::function<void(const CZR_VyrnDevicePort&)> found, const std::function<void()>& ended) {
    const bool isLe = kind == PortKind::BluetoothLE;
    QObject::connect(&m_agent, &Agent::deviceDiscovered, &m_listener, [=](const QBluetoothDeviceInfo& device) {
      if (device.coreConfigurations() ==
          (isLe ? QBluetoothDeviceInfo::BaseRateCoreConfiguration : QBluetoothDeviceInfo::LowEnergyCoreConfiguration))
        return;
      const QString address = device.address().toString();
      // BlueZ names a device without a name after its address.
      const bool hasName = device.name() != QString(address).replace(':', '-');
      found({kind, address.toStdString(), hasName ? device.name().toStdString() : "", device.rssi()});
    });
    QObject::connect(&m_agent, &Agent::finished, &m_listener, ended);
    QObject::connect(&m_agent, &Agent::errorOccurred, &m_listener, ended);
    m_agent.start(isLe ? Agent::LowEnergyMethod : Agent::ClassicMethod);
  }

 private:
  Agent m_agent;
  QObject m_listener;
};

class SerialLink : public Radio::Link {
 public:
  SerialLink(const CZR_VyrnDevicePort& port, Radio::LinkEvents& events) {
    using Socket = QBluetoothSocket;
    QObject::connect(&m_socket, &Socket::connected, &m_listener, [&events] { events.OnConnected(false); });
    QObject::connect(&m_socket, &Socket::disconnected, &m_listener, [&events] { events.OnLost(); });
    QObject::connect(&m_socket, &Socket::errorOccurred, &m_listener, [&events] { events.OnLost(); });
    QObject::connect(&m_socket, &Socket::bytesWritten, &m_listener,
                     [&events](qint64 count) { events.OnSent(std::size_t(count)); });
    QObject::connect(&m_socket, &Socket::readyRead, &m_listener,
                     [&events, this] { events.OnReceived(ToText(m_socket.readAll())); });
    m_socket.connectToService(AddressOf(port), QBluetoothUuid(QBluetoothUuid::ServiceClassUuid::SerialPort));
  }

  void Send(std::string_view bytes) override { m_socket.write(ToArray(bytes)); }

 private:
  QBluetoothSocket m_socket{QBluetoothServiceInfo::RfcommProtocol};
  QObject m_listener;
};

class LowEnergyLink : public Radio::Link {
 public:
  LowEnergyLink(const CZR_VyrnDevicePort& port, Radio::LinkEvents& events)
      : m_events(events),
        m_controller(Controller::createCentral({AddressOf(port), QString::fromStdString(port.name), 0})) {
    Controller* const controller = m_controller.get();
    QObject::connect(controller, &Controller::connected, &m_listener, [controller] { controller->discoverServices(); });
    QObject::connect(controller, &Controller::discoveryFinished, &m_listener, [this] { OpenService(); });
    QObject::connect(controller, &Controller::disconnected, &m_listener, [this] { m_events.OnLost(); });
    QObject::connect(controller, &Controller::errorOccurred, &m_listener, [this] { m_events.OnLost(); });
    controller->connectToDevice();
  }

  void Send(std::string_view bytes) override {
    m_service->writeCharacteristic(m_serial, ToArray(bytes),
                                   IsUnconfirmed() ? Service::WriteWithoutResponse : Service::WriteWithResponse);
  }

 private:
  using Controller = QLowEnergyController;
  using Service = QLowEnergyService;

  bool IsUnconfirmed() const { return m_serial.properties() & QLowEnergyCharacteristic::WriteNoResponse; }
  void OpenService();
  void OpenCharacteristic();

  Radio::LinkEvents& m_events;
  std::unique_ptr<Controller> m_controller;
  std::unique_ptr<Service> m_service;
  QLowEnergyCharacteristic m_serial;
  QObject m_listener;
};

// Cutters have their serial line in the characteristic FFE1 of the service FFE0.
void LowEnergyLink::OpenService() {
  m_service.reset(m_controller->createServiceObject(QBluetoothUuid(quint16(0xFFE0))));
  Service* const service = m_service.get();
  if (!service) return m_events.OnLost();
  QObject::connect(service, &Service::stateChanged, &m_listener, [this](Service::ServiceState state) {
    if (state == Service::RemoteServiceDiscovered) OpenCharacteristic();
  });
  QObject::connect(service, &Service::characteristicChanged, &m_listener,
                   [this](const auto& changed, const QByteArray& value) {
                     if (changed == m_serial) m_events.OnReceived(ToText(value));
                   });
  QObject::connect(service, &Service::characteristicWritten, &m_listener,
                   [this](const auto&, const QByteArray& value) { m_events.OnSent(std::size_t(value.size())); });
  QObject::connect(service, &Service::errorOccurred, &m_listener, [this] { m_events.OnLost(); });
  service->discoverDetails(Service::SkipValueDiscovery);
}

void LowEnergyLink::OpenCharacteristic() {
  m_serial = m_service->characteristic(QBluetoothUuid(quint16(0xFFE1)));
  if (!m_serial.isValid()) return m_events.OnLost();
  if (const QLowEnergyDescriptor notifying = m_serial.clientCharacteristicConfiguration(); notifying.isValid()) {
    m_service->writeDescriptor(notifying, QLowEnergyCharacteristic::CCCDEnableNotification);
  }
  m_events.OnConnected(IsUnconfirmed());
}

class QtRadio : public Radio {
 public:
  PortProblem::Reason GetProblem() override {
    const QBluetoothLocalDevice adapter;
    if (!adapter.isValid()) return PortProblem::NoAdapter;
    return adapter.hostMode() == QBluetoothLocalDevice::HostPoweredOff ? PortProblem::RadioOff : PortProblem::None;
  }
  std::shared_ptr<void> StartScan(PortKind kind, std::function<void(const CZR_VyrnDevicePort&)> found,
                                  std::function<void()> ended) override {
    return std::make_shared<QtScan>(kind, std::move(found), ended);
  }
  std::unique_ptr<Link> Connect(const CZR_VyrnDevicePort& port, LinkEvents& events) override {
    if (port.kind == PortKind::BluetoothLE) return std::make_unique<LowEnergyLink>(port, events);
    return std::make_unique<SerialLink>(port, events);
  }
};

}  // namespace

extern "C" Radio* ZR_GetQtRadio() {
  static QtRadio radio;
  return &radio;
}
