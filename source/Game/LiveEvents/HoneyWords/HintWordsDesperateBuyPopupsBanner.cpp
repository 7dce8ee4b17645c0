/*
 * Fills a banner with the progress badges of the word event and the gold medals, and keeps the
 * bonus countdown up to date. Activate sets up the badges and starts the ticking, after which
 * OnSecond refreshes the timer from the model.
 */
#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/Levels/Badges/ProgressBadges.h"
#include "Game/LiveEvents/GoldMedals/IGoldMedalQuestModel.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"
#include "Game/UI/Controls/Countdowns.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Pictures/RenderToSprite.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// While the timed bonus applies to the level, shows the guesses that a win would bring, and the gold medal if it would
// bring one.
class HintWordsDesperateBuyPopupsBanner final : public TickingDesperateBuyPopupsBanner<IHintWordsQuestModel> {
public:
    void Activate() override {
        TickingDesperateBuyPopupsBanner::Activate();
        // If the bonus doesn't apply, the badges stay as they were and the countdown isn't
        // started.
        if (!Model || !Model->BonusAppliesToCurrentLevel(true))
            return;
        hintWordsProgressBadge->Initialize(*Model, ProgressBadgeContext::DESPERATE_BUY);
        const Norvex::ServiceRef<Norvex::IQuestModelManager> quests;
        IGoldMedalQuestModel *medals = quests ? quests->GetFirstActiveQuest<IGoldMedalQuestModel>() : nullptr;
        // Hides the medal badge if there is no quest manager, no active medal quest, or nothing
        // for the badge to show in this context.
        goldMedalProgressBadge->Host()->SetActive(
            medals && goldMedalProgressBadge->CanShow(*medals, ProgressBadgeContext::DESPERATE_BUY));
        honeyRenderToSprite->Bind();
        StartTicking();
    }

    static void Describe(TypeDescription<HintWordsDesperateBuyPopupsBanner> type) {
        using Self = HintWordsDesperateBuyPopupsBanner;
        type.Base<Norvex::AbstractModelBindableObject<>>()
            .Fields<&Self::timer, &Self::hintWordsProgressBadge, &Self::goldMedalProgressBadge,
                    &Self::honeyRenderToSprite>();
    }

private:
    // The model can be gone by a later tick; the ticking then ends instead of reading from it.
    void OnSecond() override {
        if (Model)
            timer->UpdateTimerS(Model->BonusTimeLeftSeconds(), Model->BonusDurationSeconds());
        else
            StopTicking();
    }

    // Activate and OnSecond between them need all four references to be set.
    Ref<SimpleTimer> timer;
    Ref<AbstractProgressBadge> hintWordsProgressBadge;
    Ref<AbstractProgressBadge> goldMedalProgressBadge;
    Ref<Norvex::RenderToSprite> honeyRenderToSprite;
};
DESCRIBED_TYPE(HintWordsDesperateBuyPopupsBanner, "Tarrowby.HintWordsDesperateBuyPopupsBanner")

}
