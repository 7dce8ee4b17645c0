#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/EventKit/Tasks/EventTaskSequencer.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows the current chest, and how many of its levels are won. Before a level, and in the offer of more moves, the
// number includes this level, as if it were won.
class TreasureHuntV2ProgressBadge final : public BaseEventProgressBadge {
public:
    void Refresh() override {
        const auto *hunt = ModelAs<ITreasureHuntV2GemModel>();
        if (!hunt || !hunt->FeatureServiceReady())
            return;
        LoadIcon(*iconImage, EventTaskSequencerUtils::GetDataFromIndex(iconSpriteGuids, hunt->ChestIndex(), {}));
        const bool countsLevel =
            Context() == ProgressBadgeContext::PREGAME_SLIDER || Context() == ProgressBadgeContext::DESPERATE_BUY;
        if (badgeText)
            badgeText->SetText(Format("{0}/{1}", hunt->Score() + (countsLevel ? 1 : 0), hunt->Goal()));
    }

    static void Describe(TypeDescription<TreasureHuntV2ProgressBadge> type) {
        using Self = TreasureHuntV2ProgressBadge;
        type.Base<BaseEventProgressBadge>().Fields<&Self::iconImage, &Self::iconSpriteGuids, &Self::badgeText>();
    }

protected:
    bool CanShowContextPreGameSlider(Norvex::IEventModel &model) override { return CanShowWinProgress(model); }

private:
    Ref<Hostside::Image> iconImage;
    // One for each chest.
    std::vector<WeakReference> iconSpriteGuids;
    Ref<Label> badgeText;
};
DESCRIBED_TYPE(TreasureHuntV2ProgressBadge, "Tarrowby.TreasureHuntV2ProgressBadge")

}
