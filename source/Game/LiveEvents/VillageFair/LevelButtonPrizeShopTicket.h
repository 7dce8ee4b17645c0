/*
 * Declares the ticket marker of a level button. IsMarked is static, so the rule can be asked
 * without a button, and Initialize applies it to this one.
 */
#pragma once

#include "Game/LiveEvents/VillageFair/ILevelButtonPrizeShopTicket.h"

#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/Component.h"

namespace Hostside {
class ClipPlayer;
class SpriteRenderer;
}

namespace Tarrowby {

// Marks the next levels whose win brings tickets for the prize shop.
class LevelButtonPrizeShopTicket final : public Component, public ILevelButtonPrizeShopTicket {
public:
    static bool IsMarked(int32_t levelNumber);
    void Initialize(int32_t levelNumber) override;

    static void Describe(TypeDescription<LevelButtonPrizeShopTicket> type);

protected:
    // The routine loops without end and uses this component, so it must not outlive it.
    void OnDestroyed() override { wiggles.Stop(); }

private:
    Routine WiggleRoutine();

    Ref<SpriteRenderer> ticket;
    // In seconds.
    float wiggleAnimCooldownLowerBound = 3, wiggleAnimCooldownUpperBound = 8;

    Routine wiggles;
};

}
