#pragma once

#include "Foundation/Bytes.h"

namespace gs::xform {

// A transform for people to read: {"xfm":{"obj":1,"ops":[{"S":"lives","val":5}]}}.
std::string TransformText(ByteView transform, bool pretty, bool withHeader);

}
