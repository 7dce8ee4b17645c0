#pragma once

#include "Game/Player/Boosters.h"
#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// How many of each booster the player has chosen to begin the next level with: never more than are owned.
class SelectedBoosters final : public StateComponent {
public:
    explicit SelectedBoosters(const Wallet::Boosters &boosters)
        : StateComponent("selectedBoosters"), boosters(boosters) {}

    int32_t GetCount(std::string_view name) const;
    void SetCount(std::string_view name, int32_t count) const;
    // Both return the new count.
    int32_t Increment(std::string_view name) const;
    int32_t Decrement(std::string_view name) const;
    void Reset() const { ClearDictionary(); }

private:
    int32_t Owned(std::string_view name) const;

    const Wallet::Boosters &boosters;
};

}
