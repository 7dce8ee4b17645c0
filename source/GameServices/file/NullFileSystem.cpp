/*
 * Registers the file system without files; its description names no constructor.
 */
#include "GameServices/file/NullFileSystem.h"

#include "Foundation/Describe.h"

namespace gs::file {

void NullFileSystem::Describe(TypeDescription<NullFileSystem>) {}
DESCRIBED_TYPE(NullFileSystem, "gs.file.NullFileSystem")

}
