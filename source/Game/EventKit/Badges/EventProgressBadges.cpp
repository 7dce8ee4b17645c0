/*
 * Decides where an event's progress badge may appear and prepares it when it does. The CanShow
 * functions and the loss aversion check ask the model for optional interfaces or components, and a
 * model that lacks a required one gets no badge. Initialize stores the model and then draws
 * through the virtual Refresh. The quest badge adds a step after that, in which it hands its quest
 * to the components registered with it.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/EventKit/Level/LossAversionConfig.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"
#include "Game/Player/LevelUtil.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// Refresh is virtual, so a subclass's version runs here, before the rest of that subclass's own
// Initialize. It can't rely on anything set up there.
void BaseEventProgressBadge::Initialize(IEventModel &model, int32_t context) {
    AbstractEventProgressBadge::Initialize(model, context);
    Refresh();
}

void BaseEventProgressBadge::LoadIcon(Image &icon, const WeakReference &sprite) {
    // Keeps the icon transparent until its sprite is there, so no blank or old picture shows. It
    // stays so if the reference is empty or loading fails.
    icon.SetColor(Color::White.WithAlpha(0));
    if (sprite.IsEmpty())
        return;
    Services::Asset()->Load<Sprite>(sprite)->WithValue({&icon, [&icon](const Ref<Sprite> &loaded) {
                                                            if (!loaded)
                                                                return;
                                                            icon.SetSprite(loaded.Get());
                                                            icon.SetColor(Color::White);
                                                        }});
}

// Doesn't ask whether the event is active, unlike CanShowWinProgress, so an event that has ended
// can still show what was gained.
bool BaseEventProgressBadge::CanShowContextAchievements(IEventModel &model) {
    const auto *progress = dynamic_cast<const IProgressEvent *>(&model);
    return progress && progress->HasProgressed();
}

bool BaseEventProgressBadge::CanShowWinProgress(IEventModel &model) {
    const auto *progress = dynamic_cast<const IProgressEvent *>(&model);
    return progress && model.IsActive() && progress->CanMakeProgressOnLevelWin();
}

// An event that gains progress even on a loss is ruled out, whatever it says about losing some.
// ICanProgressOnLoss is optional, but without IProgressEvent the answer is false.
bool BaseEventProgressBadge::CanShowLoseProgress(IEventModel &model) {
    const auto *gainsAnyway = dynamic_cast<const ICanProgressOnLoss *>(&model);
    const auto *progress = dynamic_cast<const IProgressEvent *>(&model);
    return !(gainsAnyway && gainsAnyway->CanProgressOnLoss()) && progress && progress->WillLoseProgressOnLoss();
}

// Needs the IDesperateBuyManager service, which is used without a null check. The player's age and
// the general switch come first, then the event's own component. The goals matter only if
// RusRequired is set.
bool BaseEventProgressBadge::IsEligibleForLossAversion(const IEventModel &model) {
    const LossAversionConfig &config = ServiceRef<IDesperateBuyManager>()->LossAversion();
    if (IAgeGateService::IsKnownToBeUnderAge() || !config.Enabled)
        return false;
    const auto *reminder = model.GetComponent<AbstractLossAversionEventComponent>();
    return reminder && reminder->IsEligible() && (!config.RusRequired || GoalCompletionPercentReached());
}

bool BaseEventProgressBadge::GoalCompletionPercentReached() {
    // A level that started without goals never counts as reached, although nothing remains to be
    // done in it. A remainder equal to the limit is enough.
    return ServiceRef<MatchGame::ILevelManager>()->GameStartGoalCount() > 0 &&
           LevelUtil::GetGoalsRemaining() <= ServiceRef<IDesperateBuyManager>()->MinRemainingPercent();
}

void BaseQuestProgressBadge::Initialize(IEventModel &model, int32_t context) {
    BaseEventProgressBadge::Initialize(model, context);
    // Comes after the base class's Initialize, since QuestModel needs the stored model. The first
    // Refresh has already run by then.
    BindComponents();
}

void BaseQuestProgressBadge::BindComponents() {
    IBaseQuestModel *const quest = QuestModel();
    // Goes over a copy of the list, so the loop stays valid even if Setup registers or removes
    // components. Those that bind to another kind of model are skipped.
    for (IBindableComponent *component : std::vector(RegisteredComponents()))
        if (const auto part = dynamic_cast<BindableModelComponent<IBaseQuestModel *> *>(component))
            part->Setup(quest);
    // Comes last, so that the components already have their quest when the base class binds them.
    BaseEventProgressBadge::BindComponents();
}

void AbstractEventProgressBadge::Describe(TypeDescription<AbstractEventProgressBadge> type) {
    type.Base<AbstractModelProgressBadge<IEventModel>>().Abstract().Fields<&AbstractEventProgressBadge::EventType>();
}
void BaseEventProgressBadge::Describe(TypeDescription<BaseEventProgressBadge> type) {
    type.Base<AbstractEventProgressBadge>();
}
void BaseQuestProgressBadge::Describe(TypeDescription<BaseQuestProgressBadge> type) {
    type.Base<BaseEventProgressBadge>();
}
DESCRIBED_TYPE(BaseEventProgressBadge, "Tarrowby.BaseEventProgressBadge")
DESCRIBED_TYPE(BaseQuestProgressBadge, "Tarrowby.BaseQuestProgressBadge")

}
