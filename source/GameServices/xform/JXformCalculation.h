#pragma once

#include "GameServices/xform/JXform.h"

namespace gs::xform {

// The transform from the next map of a to that of b, with its header; no bytes when they are the same.
Bytes CalculateTransform(JXformUnpacker &a, JXformUnpacker &b, const JXform::Options &options);

}
