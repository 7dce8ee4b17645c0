#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemCustomData.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"

// Decide when the stamp card may begin, and when and where it is shown.
namespace Tarrowby {

using namespace Norvex;

// Lets the event begin once, if its definition can be read.
class ScriptableStartStampCardEventGemModelValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override {
        const auto *card = dynamic_cast<const StampCardEventGemModel *>(context.GemModel);
        if (!card)
            return false;
        try {
            card->GetGemEventData<StampCardEventGemCustomData>();
        } catch (const std::exception &) {
            CaughtExceptionLogger::Error<ScriptableStartStampCardEventGemModelValidator>();
            return false;
        }
        return !card->GetStateData<bool>(IStandardizedState::EVENT_WAS_STARTED, false);
    }

    static void Describe(TypeDescription<ScriptableStartStampCardEventGemModelValidator> type) {
        type.Base<ScriptableStartGemModelValidator>();
    }
};
DESCRIBED_TYPE(ScriptableStartStampCardEventGemModelValidator,
               "Tarrowby.ScriptableStartStampCardEventGemModelValidator")

// True if a card was dealt that the player hasn't been shown yet.
RULE_VALIDATOR(StampCardEventFTUESequencedPopupValidator, EventListRule, StampCardEventGemModel &card) {
    return card.IsActive() && card.IsFTUEScreenDue();
}

// Puts the card on the screens that show it, while it is being played. The celebration of a win shows it only if
// something has changed on it.
class StampCardEventBindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<StampCardEventBindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        const auto *card = ActiveModel<StampCardEventGemModel>();
        const auto *progression = ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
        if (!card || (progression && progression->IsSideContentActive()))
            return false;
        switch (manager.Location()) {
        case BindableObjectLocation::PRE_LEVEL_STAMP_CARD:
        case BindableObjectLocation::STAMP_CARD_FTUE:
        case BindableObjectLocation::STAMP_CARD_INFO:
            return card->StampCardGameInProgress();
        case BindableObjectLocation::WIN_CELEBRATION_STAMPCARD:
            return card->StampCardGameInProgress() && card->ShouldShowProgress;
        default:
            return false;
        }
    }
};
DESCRIBED_TYPE(StampCardEventBindableAssetsComponent, "Tarrowby.StampCardEventBindableAssetsComponent")

}
