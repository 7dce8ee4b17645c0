#pragma once

#include "Game/EventKit/Pvp/BaseCollectionPVPModel.h"
#include "Game/EventKit/Pvp/IPVPGoals.h"
#include "Game/EventKit/Pvp/IThemedEvent.h"
#include "Game/LiveEvents/BerryHunt/PVPThemedConfig.h"

namespace Tarrowby {

// The berry hunt: a race for one kind of piece, which also decides the event's look.
class HuntPVPModel final : public BaseCollectionPVPModel, public IPVPCrownAnim, public IThemedEvent {
public:
    int32_t EventProgress() const override { return BaseCollectionPVPModel::EventProgress(); }
    int32_t LastEventProgress() const override { return BaseCollectionPVPModel::LastEventProgress(); }
    const PVPOfferData *CurrentOffer() const override { return BaseCollectionPVPModel::CurrentOffer(); }
    // The number of pieces collected since the player last looked at the ranking.
    int32_t LastTrophiesReceived() const override;
    // The name of the crown's texture; empty without new trophies.
    std::string LastCrownReceived() const override { return LastTrophiesReceived() >= 1 ? crownTextureName : ""; }
    // The hunt has no personal goals.
    bool IsFinishedPersonalGoals() const override { return true; }

    std::string GetEventImageKey() const override;
    SceneObject *GetCharacterTemplate() const override;
    Sprite *GetProgressBadgeBackingSprite() const override;

    static void Describe(TypeDescription<HuntPVPModel> type);

private:
    const PVPThemedConfig *Theme() const;

    std::string crownTextureName = "CrownRace_Tex_Crown_Gold";
    std::vector<Ref<PVPThemedConfig>> themedConfig;
};

}
