// Pictures of gobs, loaded when they are first drawn.
#pragma once

#include "surface/painting/canvas.h"

namespace surface {

// Either kept by the gob, for the screen, or gone after it was drawn, for paper.
class DevicePicture {
  public:
    DevicePicture() = default;
    explicit DevicePicture(const KXVM_PICTURE* kept) : picture_(kept) {}
    explicit DevicePicture(PictureOwner own) : own_(std::move(own)), picture_(own_.get()) {}
    explicit operator bool() const { return picture_ != nullptr; }
    const KXVM_PICTURE& operator*() const { return *picture_; }

  private:
    PictureOwner own_;
    const KXVM_PICTURE* picture_ = nullptr;
};

// The gob's file, or the built-in picture of a button's action, at the size of the rectangle. Nothing when
// there is none or it can't be read.
DevicePicture PictureOf(const Canvas& canvas, KXDRAW_GOB& gob, const RECT& rect);

}  // namespace surface
