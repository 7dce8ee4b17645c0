/*
 * Gives the collection race its look and its tracking id, both derived from the kind of piece
 * collected. The getters go through Theme(), which searches the configs on each call and keeps no
 * cached result.
 */
#include "Game/LiveEvents/BerryHunt/HuntPVPModel.h"

#include "Foundation/Describe.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Pvp/BasePVPTracking.h"

namespace Tarrowby {

int32_t HuntPVPModel::LastTrophiesReceived() const {
    const ItemData *row = ShownLocalItem();
    // With progress now at 12 and 9 before, this gives 3; without a local row it gives 0.
    return row ? row->curData.progress - row->prevData.progress : 0;
}

const PVPThemedConfig *HuntPVPModel::Theme() const {
    const std::string piece = ObjectType();
    // Empty entries are skipped and the first match wins. Without a match the getters fall back to
    // an empty key or null.
    const auto theme = std::ranges::find_if(
        themedConfig, [&](const Ref<PVPThemedConfig> &config) { return config && config->themeId == piece; });
    return theme == themedConfig.end() ? nullptr : theme->Get();
}

std::string HuntPVPModel::GetEventImageKey() const { return Theme() ? Theme()->eventIconKey : ""; }
SceneObject *HuntPVPModel::GetCharacterTemplate() const { return Theme() ? Theme()->characterRTS.Get() : nullptr; }
Sprite *HuntPVPModel::GetProgressBadgeBackingSprite() const {
    return Theme() ? Theme()->progressBadgeBacking.Get() : nullptr;
}

void HuntPVPModel::Describe(TypeDescription<HuntPVPModel> type) {
    type.Base<BaseCollectionPVPModel>().Fields<&HuntPVPModel::crownTextureName, &HuntPVPModel::themedConfig>().Mark(
        EventSettings());
}
DESCRIBED_TYPE(HuntPVPModel, "Tarrowby.HuntPVPModel")

class HuntPVPTracking final : public BasePVPTracking {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override {
        const auto *collection = dynamic_cast<const IBaseCollectionEvent *>(&model);
        // An object type of "Berry" gives "PvpBerryHunt"; a model that isn't a collection event
        // gives "PvpHunt".
        return "Pvp" + (collection ? collection->ObjectType() : "") + "Hunt";
    }

    static void Describe(TypeDescription<HuntPVPTracking> type) { type.Base<BasePVPTracking>(); }
};
DESCRIBED_TYPE(HuntPVPTracking, "Tarrowby.HuntPVPTracking")

}
