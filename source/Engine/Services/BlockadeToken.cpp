/*
 * Ends a token's blockade with its lifetime, and turns tokens into text for the log and the debug
 * menu. GetInfo and ToString share MaskText, which subclasses can override, and GetOwnerName,
 * which gives a name only while the owner exists; the name of the owner's type stays available
 * after that.
 */
#include "Engine/Services/BlockadeToken.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Norvex {

DESCRIBED_ENUM(BlockadeType, "Norvex.BlockadeType", {"All", BlockadeType::All}, {"None", BlockadeType::None},
               {"Popups", BlockadeType::Popups}, {"SceneChange", BlockadeType::SceneChange},
               {"Input", BlockadeType::Input}, {"Loading", BlockadeType::Loading},
               {"LowPerformance", BlockadeType::LowPerformance}, {"Placements", BlockadeType::Placements},
               {"AppInitialized", BlockadeType::AppInitialized}, {"FirstSessionFTUE", BlockadeType::FirstSessionFTUE})

std::string FlagsText(const EnumType &type, int flags) {
    std::vector<std::string> names;
    // Bits that no item has named yet. For 36, Input takes the 4 and 32 is left, so the result is
    // the number 36.
    int unnamed = flags;
    for (const EnumType::Item &item : type.Items()) {
        // Needed for All (-1) and None (0), which the bit test below skips; 0 would otherwise
        // match any flags.
        if (item.number == flags)
            return item.name;
        if (item.number > 0 && (flags & item.number) == item.number) {
            names.push_back(item.name);
            unnamed &= ~item.number;
        }
    }
    return unnamed ? ToText(flags) : Join(", ", names);
}

std::string BlockadeTokenInfo::ToString() const {
    const std::string name = OwnerName.empty() ? "" : ", OwnerName:<b>" + OwnerName + "</b>";
    return "BlockadeToken[Mask:" + Mask + name + ", OwnerType:" + OwnerType + "]";
}

BlockadeToken::~BlockadeToken() {
    // The service may be gone by now. Remove compares addresses and erases the token before it
    // reads any masks, so this half-destroyed token isn't asked for its own.
    if (const auto blockade = Services::Blockade())
        blockade->Remove(*this);
}

BlockadeTokenInfo BlockadeToken::GetInfo() const {
    return {MaskText(), ownerType ? ownerType->FullName() : "", GetOwnerName()};
}

std::string BlockadeToken::ToString() const {
    return "BlockadeToken<Mask:" + MaskText() + ", " + OwnerToString(true) + ">";
}

std::string BlockadeToken::GetOwnerName() const {
    const auto *object = dynamic_cast<const Object *>(Owner());
    return object ? object->Name() : std::string();
}

std::string BlockadeToken::OwnerToString(bool includeType) const {
    const std::string type = ownerType ? ownerType->FullName() : "";
    const std::string name = GetOwnerName();
    if (name.empty())
        return "Owner:" + type;
    return "Owner.name:<b>" + name + "</b>" + (includeType ? ", Owner.type:" + type : "");
}

std::string BlockadeToken::MaskText() const { return ToText(mask); }

}
