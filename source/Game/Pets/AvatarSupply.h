#pragma once

#include "BoardPowers/Supply.h"
#include "Game/Player/Avatars/AvatarDefinition.h"

namespace Tarrowby {

// The power of a companion. It can be used in levels to which the player takes this companion along.
class AvatarSupply final : public BoardPowers::Supply {
public:
    AvatarSupply(const Ref<AvatarDefinition> &avatar, const Ref<BoardPowers::PowerDefinition> &powerDefinition)
        : Supply(avatar, powerDefinition), avatar(avatar) {}

    AvatarDefinition *Avatar() const { return avatar.Get(); }
    bool IsUsable() const override;
    // 1 if the companion is unlocked, otherwise 0. Add and Remove change nothing.
    int32_t Balance() const override;
    void Add(int32_t) override {}
    void Remove(int32_t) override {}

    // The companion that has this power; null for powers from elsewhere.
    static AvatarDefinition *AvatarOf(const BoardPowers::IActionablePower &power);

private:
    const Ref<AvatarDefinition> avatar;
};

class AvatarSupplyDefinition final : public BoardPowers::SupplyDefinition {
public:
    std::unique_ptr<BoardPowers::ISupply> CreateSupply() const override;
    static void Describe(TypeDescription<AvatarSupplyDefinition> type);

    Ref<AvatarDefinition> avatar;
};

}
