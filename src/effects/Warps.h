// The warps that are one formula each. Lengths are inches and angles degrees, if nothing else is said.
#pragma once

#include "effects/Warp.h"

struct CZR_VyrnFxWaveSettings {
  double cycles = 0.1;  // for each inch, counted from the mat's edge
  double amplitude = 0.2;
};

// Looks like a label on a can that is seen from a little above or below.
struct CZR_VyrnFxTunaCanSettings {
  double angle = -10;
  double diameter = 3;
};

// In percent. Above 0, the middles of the sides are pulled in; below 0, the corners.
struct CZR_VyrnFxBarrelDistortionSettings {
  double threshold = 10;
};
struct CZR_VyrnFxSphericalMapSettings {  // as barrel distortion, but each point moves to a whole unit
  double strength = 1;
};

// Turns about x, then y, then z. The effect called "perspective" is this one without any perspective.
struct CZR_VyrnFx3dRotateSettings {
  double angleX = 0, angleY = 0, angleZ = 0;
  double perspective = 0;  // percent
};

// Looks like writing on a plane that recedes into the distance.
struct CZR_VyrnFxTitleCrawlSettings {
  double angle = -45;
  double height = 3;  // the eye's, above the plane
};

struct CZR_VyrnFxRandomEdgeSettings {
  // Points are moved at random by whole units, of which the least has always been -3. This is how many different ones
  // there are: 10 for -3 to 6.
  double amount = 10;
};

Warp ZR_MakeWarp(const CZR_VyrnFxWaveSettings& wave, const CZR_DoubleRect& box);
Warp ZR_MakeWarp(const CZR_VyrnFxTunaCanSettings& can, const CZR_DoubleRect& box);
Warp ZR_MakeWarp(const CZR_VyrnFxBarrelDistortionSettings& barrel, const CZR_DoubleRect& box);
Warp ZR_MakeWarp(const CZR_VyrnFxSphericalMapSettings& sphere, const CZR_DoubleRect& box);
Warp ZR_MakeWarp(const CZR_VyrnFx3dRotateSettings& turn, const CZR_DoubleRect& box);
Warp ZR_MakeWarp(const CZR_VyrnFxTitleCrawlSettings& crawl, const CZR_DoubleRect& box);
Warp ZR_MakeWarp(const CZR_VyrnFxRandomEdgeSettings& edge, const CZR_DoubleRect& box);
