// Pictures as OpenCV sees them: the same pixels, not a copy. Only for the sources of this folder.
#pragma once

#include <opencv2/imgproc.hpp>

#include "draw/Image.h"

inline cv::Mat ZR_AsCvMat(const CZR_Image& image) {
  return {int(image.GetHeight()), int(image.GetWidth()), CV_8UC(int(image.GetBytesPerPixel())),
          const_cast<std::uint8_t*>(image.GetPixels().data())};
}

inline cv::Mat ZR_GreyOf(const CZR_Image& image) {
  cv::Mat grey;
  cv::cvtColor(ZR_AsCvMat(image), grey, image.GetBitsPerPixel() == 32 ? cv::COLOR_RGBA2GRAY : cv::COLOR_RGB2GRAY);
  return grey;
}

// The picture has 24 bits a pixel, and is black where the source has nothing.
inline CZR_Image ZR_Warp(const CZR_Image& source, const cv::Mat& transform, cv::Size size) {
  cv::Mat warped;
  cv::warpPerspective(ZR_AsCvMat(source), warped, transform, size);
  CZR_Image result(size.width, size.height, 24);
  cv::Mat pixels = ZR_AsCvMat(result);
  if (warped.channels() == 4)
    cv::cvtColor(warped, pixels, cv::COLOR_RGBA2RGB);
  else
    warped.copyTo(pixels);
  return result;
}
