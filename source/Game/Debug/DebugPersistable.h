#pragma once

#include "Engine/State/PersistableStateHandler.h"

#include <map>

namespace Tarrowby {

// What the developers' tools remember on this device.
class IDebugPersistable {
public:
    virtual ~IDebugPersistable() = default;

    // Whether a group of the debug canvas is open, by its key in DebugMenuGroupTypes. True unless it has been closed.
    virtual bool GetGroupExpanded(std::string_view groupKey) const = 0;
    virtual void SetGroupExpanded(std::string_view groupKey, bool isExpanded) = 0;
    // The dictionary maps actions to the names of the keys chosen for them.
    virtual Dictionary HotKeys() = 0;
    virtual void SetHotKeys(const Dictionary &hotKeys) = 0;
    virtual void Commit() = 0;
};

class DebugPersistable final : public Norvex::PersistableStateHandler, public IDebugPersistable {
public:
    static constexpr std::string_view HOT_KEYS = "hotkeys";

    bool GetGroupExpanded(std::string_view groupKey) const override;
    void SetGroupExpanded(std::string_view groupKey, bool isExpanded) override { SetValue(groupKey, isExpanded); }
    // If no dictionary is stored, stores and returns an empty one.
    Dictionary HotKeys() override;
    void SetHotKeys(const Dictionary &hotKeys) override { SetValue(HOT_KEYS, hotKeys); }
    void Commit() override;

    static void Describe(TypeDescription<DebugPersistable> type);
};

}
