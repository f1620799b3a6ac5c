// How makers' cutters show on the USB, in the order in which they are looked for. Those of a model come first.
#pragma once

#include "cutting/transports/VyrnDevicePort.h"

namespace UsbIds {

inline constexpr UsbId kLiyuCdc[] = {{0x04D8, 0x000A}};  // its model 9; all have the usual bridge
inline constexpr UsbId kGoldcut[] = {{0x0403, 0x6001}, {0x5447, 0x2009}, {0x7447, 0x5419}, {0x043D, 0x01A4}};
inline constexpr UsbId kPowerCutSerial[] = {{0x0483, 0x5740}}, kPowerCutDirect[] = {{0x0483, 0x5750}};  // models 2, 3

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
inline constexpr UsbId kGraphtec[] = {
    Graphtec(0x0000), Graphtec(0x110A), Graphtec(0x111A), Graphtec(0x1110), Graphtec(0x110D), Graphtec(0x1114),
    Graphtec(0x1133), Graphtec(0x1126), Graphtec(0x1122), Graphtec(0x1115), Graphtec(0x1130), Graphtec(0x1143),
    Graphtec(0x1119), Graphtec(0x1101), Graphtec(0x1112), Graphtec(0x1113), {0x0F0B, 0x8013}, Graphtec(0x1118),
    Graphtec(0x110F), Graphtec(0x1109), {0x076B, 0x2305}, Graphtec(0x111C), Graphtec(0x111D), Graphtec(0x1121)};

}  // namespace UsbIds
