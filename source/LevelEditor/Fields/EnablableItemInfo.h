#pragma once

#include "Foundation/Types.h"

#include <cstdint>
#include <string>

namespace LevelEditor {

// An entry of a list that can be switched off without being removed.
class IEnablableItem {
public:
    virtual ~IEnablableItem() = default;
    virtual bool Enabled() const = 0;
    virtual std::string ItemId() const = 0;
};

// A folder, a modification, an A/B test and the like. Tools act only on what is enabled.
struct EnablableItemInfo : IEnablableItem {
    std::string itemId;
    bool enabled = true;

    EnablableItemInfo() = default;
    explicit EnablableItemInfo(std::string itemId, bool enabled = true) : itemId(std::move(itemId)), enabled(enabled) {}

    // The hash code changes with the item. It is only valid while the program runs.
    virtual size_t GetHashCode() const;
    virtual std::string ToString() const { return itemId; }
    bool Enabled() const override { return enabled; }
    std::string ItemId() const override { return itemId; }

    static void Describe(TypeDescription<EnablableItemInfo> type);
};

struct IgnorableEnablableItemInfo : EnablableItemInfo {
    using EnablableItemInfo::EnablableItemInfo;

    // Files whose path contains this text are left out. Case doesn't matter.
    std::string ignorePattern;

    static void Describe(TypeDescription<IgnorableEnablableItemInfo> type);
};

// Combines two hash codes into one, which also depends on their order.
size_t CombineHashes(size_t first, size_t second);

}
