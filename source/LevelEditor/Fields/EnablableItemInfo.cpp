/*
 * Hashes items and describes their fields.
 */
#include "LevelEditor/Fields/EnablableItemInfo.h"

#include "Foundation/Describe.h"

namespace LevelEditor {

size_t CombineHashes(size_t first, size_t second) {
    // The shifts make the order of the arguments matter, so swapping them usually gives another
    // hash.
    return first ^ (second + 0x9e3779b97f4a7c15 + (first << 6) + (first >> 2));
}

// The same id gives different input to the hash when enabled differs.
size_t EnablableItemInfo::GetHashCode() const { return CombineHashes(std::hash<std::string>()(itemId), enabled); }

void EnablableItemInfo::Describe(TypeDescription<EnablableItemInfo> type) {
    type.Fields<&EnablableItemInfo::itemId, &EnablableItemInfo::enabled>();
}

void IgnorableEnablableItemInfo::Describe(TypeDescription<IgnorableEnablableItemInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&IgnorableEnablableItemInfo::ignorePattern>();
}

}
