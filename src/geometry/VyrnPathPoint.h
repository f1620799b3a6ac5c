// A node of a sub-path: an anchor, or one of the two handles of a curve.
#pragma once

#include <cstddef>
#include <cstdint>

#include "geometry/Point.h"

class CZR_VyrnPath;

enum class PointKind : std::uint8_t { Anchor = 0, Control = 2 };
enum class NodeType : std::uint8_t {
  Cusp,       // handles that move independently
  Corner,     // handles that sit on the node and are not shown
  Smooth,     // handles on one line through the node
  Symmetric,  // and of one length
};

// Only sub-paths make and destroy nodes. A million of them is normal, so they have 64 bytes and a pool.
class CZR_VyrnPathPoint {
 public:
  Point position;  // what is drawn and cut
  Point original;  // what transforms start from

  bool IsAnchor() const { return kind_ == PointKind::Anchor; }
  bool IsControlPoint() const { return kind_ == PointKind::Control; }
  PointKind GetKind() const { return kind_; }
  NodeType GetNodeType() const { return type_; }
  void SetNodeType(NodeType type);  // also hides or shows the handles next to it; moves nothing
  void Place(Point at) { position = original = at; }
  void PlaceOn(const CZR_VyrnPathPoint& other) { position = other.position, original = other.original; }

  CZR_VyrnPath* GetPath() const { return path_; }
  CZR_VyrnPathPoint* GetPrevious() const { return previous_; }
  CZR_VyrnPathPoint* GetNext() const { return next_; }
  CZR_VyrnPathPoint* GetPreviousAnchor() const;
  CZR_VyrnPathPoint* GetNextAnchor() const;
  bool IsFirst() const { return !previous_; }
  bool IsLast() const { return !next_; }
  CZR_VyrnPathPoint* GetIncomingHandle() const {
    return previous_ && previous_->IsControlPoint() ? previous_ : nullptr;
  }
  CZR_VyrnPathPoint* GetOutgoingHandle() const { return next_ && next_->IsControlPoint() ? next_ : nullptr; }
  bool HasHandles() const;  // on two sides, or two on one

  bool HitTest(Point at) const;  // within 3 units
  bool IsInRect(const CZR_DoubleRect& rect) const { return rect.Contains(position); }

  static void* operator new(std::size_t size);
  static void operator delete(void* memory);

 private:
  friend class CZR_VyrnPath;
  CZR_VyrnPathPoint(CZR_VyrnPath* path, PointKind kind, NodeType type, Point at)
      : position(at), original(at), path_(path), kind_(kind), type_(type) {}

  CZR_VyrnPathPoint* previous_ = nullptr;
  CZR_VyrnPathPoint* next_ = nullptr;
  CZR_VyrnPath* path_;
  PointKind kind_;
  NodeType type_;

 public:
  bool shown = true;  // searches find only shown nodes
  bool selected = false;
  bool floating = false;  // the pen moves it with the pointer
};
static_assert(sizeof(CZR_VyrnPathPoint) == 64);
