// How makers' cutters show on the USB, in the order in which they are looked for. Those of a model come first.
#pragma once

#include <array>

#include "cutting/transports/VyrnDevicePort.h"

namespace UsbIds {

inline constexpr UsbId kLiyuCdc[] = {{0x04D8, 0x000A}};  // its model 9; all have the usual bridge
inline constexpr UsbId kGoldcut[] = {{0x0403, 0x6001}, {0x5447, 0x2009}, {0x7447, 0x5419}, {0x043D, 0x01A4}};

inline constexpr std::uint16_t kKovVendor = 0x0F0B;
inline constexpr auto kKov = [] {
  constexpr std::uint16_t kProducts[] = {
      0x8002, 0x8003, 0x8004, 0x0004, 0x8005, 0x8006, 0x8007, 0x0007, 0x8008, 0x8009, 0x0009, 0x800A, 0x0032,
      0x800B, 0x000B, 0x800C, 0x000C, 0x800D, 0x000D, 0x800E, 0x800F, 0x8010, 0x8011, 0x0011, 0x0031, 0x8012,
      0x8013, 0x0013, 0x8014, 0x0014, 0x8015, 0x0015, 0x801F, 0x001F, 0x8020, 0x0020, 0x801A, 0x001A, 0x801B,
      0x001B, 0x801C, 0x001C, 0x801D, 0x001D, 0x801E, 0x001E, 0x8021, 0x0021, 0x8022, 0x0022};
  std::array<UsbId, std::size(kProducts)> ids;
  for (std::size_t i = 0; i < ids.size(); ++i) ids[i] = {kKovVendor, kProducts[i]};
  return ids;
}();

inline constexpr UsbId kRoland[] = {{0x0B75, 0x0405}}, kAmCoZa[] = {{0x0483, 0x5448}};
inline constexpr UsbId kSkyCut[] = {{0x0483, 0x5750}, {0x0403, 0x6001}};

constexpr UsbId Graphtec(std::uint16_t product) { return {0x0B4D, product}; }

inline constexpr UsbId kCc100[] = {Graphtec(0x110A)};  // CC200, too
inline constexpr UsbId kCc300[] = {Graphtec(0x111A)};
inline constexpr UsbId kCe3000[] = {Graphtec(0x1110)};
inline constexpr UsbId kCe5000[] = {Graphtec(0x1115), Graphtec(0x1114)};
inline constexpr UsbId kCe6000[] = {Graphtec(0x1122), Graphtec(0x1130)};
inline constexpr UsbId kCe7000[] = {Graphtec(0x1135)};
inline constexpr UsbId kCe8000[] = {Graphtec(0x1143)};
inline constexpr UsbId kCeLite[] = {Graphtec(0x1133)};
inline constexpr UsbId kFc[] = {Graphtec(0x1119), Graphtec(0x1126), Graphtec(0x1101), Graphtec(0x110F)};
// All of Graphtec's, and two ids of other makers, which have always been looked for with them.
inline constexpr UsbId kGraphtec[] = {
    Graphtec(0x0000), Graphtec(0x110A), Graphtec(0x111A), Graphtec(0x1110), Graphtec(0x110D), Graphtec(0x1114),
    Graphtec(0x1133), Graphtec(0x1126), Graphtec(0x1122), Graphtec(0x1115), Graphtec(0x1130), Graphtec(0x1143),
    Graphtec(0x1119), Graphtec(0x1101), Graphtec(0x1112), Graphtec(0x1113), {0x0F0B, 0x8013}, Graphtec(0x1118),
    Graphtec(0x110F), Graphtec(0x1109), {0x076B, 0x2305}, Graphtec(0x111C), Graphtec(0x111D), Graphtec(0x1121)};

}  // namespace UsbIds
