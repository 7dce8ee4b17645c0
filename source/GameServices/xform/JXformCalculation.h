#pragma once

#include "GameServices/xform/JXform.h"

namespace gs::xform {

// Reads an object from a and one from b. Returns the transform that turns the first into the second, with its header,
// or no bytes if they are equal.
Bytes CalculateTransform(JXformUnpacker &a, JXformUnpacker &b, const JXform::Options &options);

}
