/*
 * Fills a progress badge with the event's icon and a number of guesses from the model. Refresh
 * does the work, and leaves the badge as it is if there is no event or its service isn't ready.
 * Both places that can show the badge apply the same test to the model.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows the guesses that a win would bring.
class HintWordsProgressBadge final : public BaseQuestProgressBadge {
public:
    void Refresh() override {
        const auto *words = ModelAs<IHintWordsQuestModel>();
        if (!words || !words->FeatureServiceReady())
            return;
        LoadIcon(*iconImage, iconSpriteGuid);
        // The label is optional; without it the badge has only the icon.
        if (badgeText)
            badgeText->SetText(ToText(words->CurrentAttemptGuessAmount()));
    }

    static void Describe(TypeDescription<HintWordsProgressBadge> type) {
        using Self = HintWordsProgressBadge;
        type.Base<BaseQuestProgressBadge>().Fields<&Self::iconImage, &Self::iconSpriteGuid, &Self::badgeText>();
    }

protected:
    bool CanShowContextCollectionShelf(Norvex::IEventModel &model) override { return CanShowWinProgress(model); }
    bool CanShowContextPreGameSlider(Norvex::IEventModel &model) override { return CanShowWinProgress(model); }

private:
    Ref<Hostside::Image> iconImage;
    WeakReference iconSpriteGuid;
    Ref<Label> badgeText;
};
DESCRIBED_TYPE(HintWordsProgressBadge, "Tarrowby.HintWordsProgressBadge")

}
