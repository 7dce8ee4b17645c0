#pragma once

#include "Foundation/AssetLoader.h"
#include "Foundation/Bytes.h"

namespace Norvex {

// The files of a downloaded bundle, which is a ZIP archive. It throws where that is damaged, unpacks to more than
// 256 MiB, or has a path that leads outside the bundle.
AssetLoader::Archive UnpackBundle(ByteView zip);

}
