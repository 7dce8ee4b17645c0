#include "Game/Cards/LevelGoalsBanner.h"
#include "Game/Cards/PrePostLevelPopupsBanners.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/EventKit/Level/EventCountdown.h"
#include "Game/EventKit/Level/IEventPreGameUIFlow.h"
#include "Game/Events/HudEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

// Banners, countdowns and effects around a level, for events that need no classes of their own for these
// (content/events/shared/level).
namespace Tarrowby {

using Norvex::IEventModel;
using Norvex::Services;

// An event's banner on the cards before and after a level.
class SharedPrePostLevelPopupsBanner final : public PrePostLevelPopupsEventBanner {
public:
    const Type &EventModelType() const override {
        return EventModel() ? Type::OfObject(*EventModel()) : Type::Of<IEventModel>();
    }
    void Bind() override {
        PrePostLevelPopupsEventBanner::Bind();
        countdown->Follow(EventModel());
    }
    // Destroys the banner, since another event of the same class may look different.
    void Unbind() override {
        countdown->Follow(nullptr);
        PrePostLevelPopupsEventBanner::Unbind();
        Destroy(Host());
    }

    static void Describe(TypeDescription<SharedPrePostLevelPopupsBanner> type) {
        type.Base<PrePostLevelPopupsEventBanner>().Fields<&SharedPrePostLevelPopupsBanner::countdown>();
    }

private:
    Ref<EventCountdown> countdown;
};

// An event's banner on the out-of-moves popup. It has the look "offer" while more moves are offered, and "sure" while
// the player is asked whether he really wants to give up.
class SharedDesperateBuyPopupsBanner final : public DesperateBuyPopupsBanner<IEventModel> {
public:
    void BindPopupState(DesperateBuyPopupState state) override {
        DesperateBuyPopupsBanner::BindPopupState(state);
        looks->Show(state == DesperateBuyPopupState::AreYouSure ? "sure" : "offer");
    }
    void Activate() override {
        DesperateBuyPopupsBanner::Activate();
        goals->SetupView(true);
        countdown->Follow(Model.Get());
    }
    void Deactivate() override {
        countdown->Follow(nullptr);
        DesperateBuyPopupsBanner::Deactivate();
    }

    static void Describe(TypeDescription<SharedDesperateBuyPopupsBanner> type) {
        using Self = SharedDesperateBuyPopupsBanner;
        type.Base<Norvex::AbstractModelBindableObject<>>().Fields<&Self::looks, &Self::goals, &Self::countdown>();
    }

private:
    Ref<Norvex::Looks> looks;
    Ref<LevelGoalsBannerComponent> goals;
    Ref<EventCountdown> countdown;
};

// An event's countdown beside the board.
class SharedInLevelTimer final : public Norvex::AbstractModelBindableObject<IEventModel> {
public:
    void Activate() override {
        AbstractModelBindableObject::Activate();
        countdown->Follow(Model.Get());
        Services::Event()->Dispatch<EventInLevelTimerShownEvent>();
    }
    void Deactivate() override {
        countdown->Follow(nullptr);
        AbstractModelBindableObject::Deactivate();
        Services::Event()->Dispatch<EventInLevelTimerRemovedEvent>();
    }

    static void Describe(TypeDescription<SharedInLevelTimer> type) {
        type.Base<Norvex::AbstractModelBindableObject<>>().Fields<&SharedInLevelTimer::countdown>();
    }

private:
    Ref<EventCountdown> countdown;
};

// Reminds the player of an event in which a lost level would cost him progress.
class SharedLossAversionEventComponent final : public AbstractLossAversionEventComponent {
public:
    bool IsEligible() const override {
        const auto *progress = dynamic_cast<const IProgressEvent *>(EventModel());
        const auto *gainsAnyway = dynamic_cast<const ICanProgressOnLoss *>(EventModel());
        return progress && EventModel()->IsActive() && !(gainsAnyway && gainsAnyway->CanProgressOnLoss()) &&
               progress->WillLoseProgressOnLoss();
    }

    static void Describe(TypeDescription<SharedLossAversionEventComponent> type) {
        type.Base<AbstractLossAversionEventComponent>();
    }
};

// Shows an effect over the whole screen when a level begins that counts for the event.
class SharedEventPreGameUIFlow final : public AbstractEventPreGameUIFlow, public Norvex::IEventModelHolder {
public:
    IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(IEventModel *model) override { eventModel = model; }

    void Begin(Action onComplete, std::string) override {
        const auto *progress = dynamic_cast<const IProgressEvent *>(eventModel);
        if (progress && progress->CanMakeProgressOnLevelWin())
            Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(canvasEffect, onComplete);
        else if (onComplete)
            onComplete();
    }

    static void Describe(TypeDescription<SharedEventPreGameUIFlow> type) {
        type.Base<AbstractUIFlow>()
            .Fields<&SharedEventPreGameUIFlow::priority, &SharedEventPreGameUIFlow::canvasEffect>();
    }

private:
    int32_t Priority() const override { return priority; }

    // By default, the flow comes after all those in AbstractEventPreGameUIFlowPriorities.
    int32_t priority = -1;
    int32_t canvasEffect = 0;

    IEventModel *eventModel = nullptr;
};

DESCRIBED_TYPE(SharedPrePostLevelPopupsBanner, "Tarrowby.SharedPrePostLevelPopupsBanner")
DESCRIBED_TYPE(SharedDesperateBuyPopupsBanner, "Tarrowby.SharedDesperateBuyPopupsBanner")
DESCRIBED_TYPE(SharedInLevelTimer, "Tarrowby.SharedInLevelTimer")
DESCRIBED_TYPE(SharedLossAversionEventComponent, "Tarrowby.SharedLossAversionEventComponent")
DESCRIBED_TYPE(SharedEventPreGameUIFlow, "Tarrowby.SharedEventPreGameUIFlow")

}
