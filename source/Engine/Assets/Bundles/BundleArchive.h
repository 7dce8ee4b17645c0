#pragma once

#include "Foundation/AssetLoader.h"
#include "Foundation/Bytes.h"

namespace Norvex {

// Unpacks a downloaded bundle, which is a ZIP archive. Throws if the archive is damaged, unpacks to more than 256 MiB,
// or has a path that leads outside the bundle.
AssetLoader::Archive UnpackBundle(ByteView zip);

}
