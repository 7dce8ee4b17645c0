#pragma once

#include "GameServices/xform/JXformPacker.h"
#include "GameServices/xform/JXformUnpacker.h"

namespace gs::xform {

// Reads a transform from its header on, and writes what it makes of the base. One that does not fit is a
// JXform::TransformException; fingerprints are not compared.
void ApplyTransform(JXformUnpacker &base, JXformUnpacker &xform, JXformPacker &output);

}
