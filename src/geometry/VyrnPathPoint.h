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

  bool IsAnchor() const { return m_kind == PointKind::Anchor; }
  bool IsControlPoint() const { return m_kind == PointKind::Control; }
  PointKind GetKind() const { return m_kind; }
  NodeType GetNodeType() const { return m_type; }
  void SetNodeType(NodeType type);  // also hides or shows the handles next to it; moves nothing
  void Place(Point at) { position = original = at; }
  void PlaceOn(const CZR_VyrnPathPoint& other) { position = other.position, original = other.original; }

  CZR_VyrnPath* GetPath() const { return m_path; }
  CZR_VyrnPathPoint* GetPrevious() const { return m_previous; }
  CZR_VyrnPathPoint* GetNext() const { return m_next; }
  CZR_VyrnPathPoint* GetPreviousAnchor() const;
  CZR_VyrnPathPoint* GetNextAnchor() const;
  bool IsFirst() const { return !m_previous; }
  bool IsLast() const { return !m_next; }
  CZR_VyrnPathPoint* GetIncomingHandle() const {
    return m_previous && m_previous->IsControlPoint() ? m_previous : nullptr;
  }
  CZR_VyrnPathPoint* GetOutgoingHandle() const { return m_next && m_next->IsControlPoint() ? m_next : nullptr; }
  bool HasHandles() const;  // on both sides, or a whole curve's two on one side, as at the end of a path

  bool HitTest(Point at) const;  // within 3 units
  bool IsInRect(const CZR_DoubleRect& rect) const { return rect.Contains(position); }

  static void* operator new(std::size_t size);
  static void operator delete(void* memory);

 private:
  friend class CZR_VyrnPath;
  CZR_VyrnPathPoint(CZR_VyrnPath* path, PointKind kind, NodeType type, Point at)
      : position(at), original(at), m_path(path), m_kind(kind), m_type(type) {}

  CZR_VyrnPathPoint* m_previous = nullptr;
  CZR_VyrnPathPoint* m_next = nullptr;
  CZR_VyrnPath* m_path;
  PointKind m_kind;
  NodeType m_type;

 public:
  bool shown = true;  // searches find only shown nodes
  bool selected = false;
  bool floating = false;  // the pen moves it with the pointer
};
static_assert(sizeof(CZR_VyrnPathPoint) == 64);
