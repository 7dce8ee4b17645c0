#pragma once

#include "GameServices/xform/JXformPacker.h"
#include "GameServices/xform/JXformUnpacker.h"

namespace gs::xform {

// Reads a transform from its header on, and writes the base with the transform's changes. Throws a
// JXform::TransformException if the transform does not fit the base. Does not compare fingerprints.
void ApplyTransform(JXformUnpacker &base, JXformUnpacker &xform, JXformPacker &output);

}
