/*
 * Answers yes-or-no questions about live events, each as a small described class whose fields hold
 * its settings. There are two shapes: IsDataValid judges a model that the caller passes in, while
 * IsValid gets nothing and searches for the events or quests itself. RequireEventModelValidator
 * joins the two, as it finds events by class and runs a list of validators of the first shape on
 * each. The classes keep no result between checks, so each call looks at the models anew.
 */
#include "Game/EventKit/EventValidators.h"

#include "Engine/Assets/FeatureService.h"

namespace Tarrowby {

using namespace Norvex;

// Validators that fit events of every family.

// --- About the model that the caller holds ---

RULE_VALIDATOR(EventModelActiveNoTimeCheckValidator, EventModelRule, IEventModel &model) { return model.IsActive(); }

// Unlike the rule above, this one also needs time left, so an event that is still active after its
// time has run out doesn't pass.
RULE_VALIDATOR(EventModelActiveValidator, EventModelRule, IEventModel &model) { return model.IsActiveWithTimeLeft(); }

RULE_VALIDATOR(EventModelCanProgressOnLevelWin, EventModelRule, IProgressEvent &model) {
    return model.CanMakeProgressOnLevelWin();
}

RULE_VALIDATOR(EventModelInProgressValidator, EventModelRule, IQuestModel &model) {
    // This relies on the order of the enum: states declared before RewardsGranted pass, while
    // RewardsGranted and those after it don't. The place of a new state in the enum therefore
    // decides whether it counts as in progress.
    return model.State() < QuestModelState::RewardsGranted;
}

// Passes if the event is featured in the chosen way. It doesn't look at whether the event is
// active or has time left; EventFeaturedValidator does.
class EventModelIsFeaturedValidator final : public AbstractEventModelValidator {
public:
    bool IsDataValid(IEventModel *const &model) override {
        // The cast gives null both for a null model and for an event that can't be featured, so
        // both fail.
        const auto featured = dynamic_cast<IFeaturedEvent *>(model);
        return featured && featured->IsFeaturedIn(feature);
    }

    static void Describe(TypeDescription<EventModelIsFeaturedValidator> type) {
        type.Base<AbstractEventModelValidator>().Fields<&EventModelIsFeaturedValidator::feature>();
    }

private:
    FeaturedEventType feature = FeaturedEventType::None;
};
DESCRIBED_TYPE(EventModelIsFeaturedValidator, "Tarrowby.EventModelIsFeaturedValidator")

// Passes if the event is in the chosen player-facing state.
class EventModelPlayerFacingStateValidator final : public AbstractEventModelValidator {
public:
    bool IsDataValid(IEventModel *const &model) override {
        const auto *layer = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(model);
        // An event whose model has no state provider fails, whichever state is chosen.
        return layer && layer->CurrentState() == state;
    }

    static void Describe(TypeDescription<EventModelPlayerFacingStateValidator> type) {
        type.Base<AbstractEventModelValidator>().Fields<&EventModelPlayerFacingStateValidator::state>();
    }

private:
    PlayerFacingStates state = PlayerFacingStates::START;
};
DESCRIBED_TYPE(EventModelPlayerFacingStateValidator, "Tarrowby.EventModelPlayerFacingStateValidator")

// --- About the events of a class ---

RULE_VALIDATOR(CanShowEventPopupValidator, EventListRule, ICanShowProgress &model) { return model.CanShowProgress(); }

// Passes if at least one event of the class is active, has time left and is featured in the chosen
// way.
class EventFeaturedValidator final : public AssetValidator {
public:
    bool IsValid() override {
        // One and the same event must meet all the conditions. If one event is active but not
        // featured, and another is featured but out of time, the check fails. It also fails if
        // there are no events of the class.
        return std::ranges::any_of(FindEventsOfType(eventType), [this](IEventModel *model) {
            const auto featured = dynamic_cast<IFeaturedEvent *>(model);
            return model->IsActiveWithTimeLeft() && featured && featured->IsFeaturedIn(feature);
        });
    }

    static void Describe(TypeDescription<EventFeaturedValidator> type) {
        type.Base<AssetValidator>().Fields<&EventFeaturedValidator::eventType, &EventFeaturedValidator::feature>();
    }

private:
    ModelKind eventType;
    FeaturedEventType feature = FeaturedEventType::None;
};
DESCRIBED_TYPE(EventFeaturedValidator, "Tarrowby.EventFeaturedValidator")

// Passes if one event passes all of the validators.
class RequireEventModelValidator final : public AssetValidator {
public:
    bool IsValid() override {
        // The validators aren't spread over several events: if one event passes only the first of
        // two validators and another only the second, the result is false. With no validators, any
        // event of the class is enough, but there must be one.
        return std::ranges::any_of(FindEventsOfType(eventType), [this](IEventModel *model) {
            // Stops at the first validator that fails, so their order matters if one of them may
            // start a download. Placed after a check for active events, it is asked only about
            // events that have passed that check.
            return std::ranges::all_of(validators,
                                       [&](const auto &validator) { return validator->IsDataValid(model); });
        });
    }

    static void Describe(TypeDescription<RequireEventModelValidator> type) {
        type.Base<AssetValidator>()
            .Fields<&RequireEventModelValidator::eventType, &RequireEventModelValidator::validators>();
    }

private:
    ModelKind eventType;
    std::vector<Ref<AbstractEventModelValidator>> validators;
};
DESCRIBED_TYPE(RequireEventModelValidator, "Tarrowby.RequireEventModelValidator")

// Passes if the first event of the class that designers set is still active, but out of time.
class QuestNoTimeLeftPopupValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const std::vector<IEventModel *> events = FindEventsOfType(eventTypeName);
        // The test for an empty list must come first, as events[0] needs an element. Being active
        // is asked separately from the time, because this is about events that are active with
        // none left: a TimeLeft of 0 passes, 1 doesn't. Later events of the class are not looked
        // at.
        return !events.empty() && events[0]->IsActive() && events[0]->TimeLeft() < 1;
    }

    static void Describe(TypeDescription<QuestNoTimeLeftPopupValidator> type) {
        type.Base<AssetValidator>().Fields<&QuestNoTimeLeftPopupValidator::eventTypeName>();
    }

private:
    ModelKind eventTypeName;
};
DESCRIBED_TYPE(QuestNoTimeLeftPopupValidator, "Tarrowby.QuestNoTimeLeftPopupValidator")

// --- About the quests of a class ---

// Returns the first quest of exactly this class that is in this state, if it also implements T; else null.
template <typename T>
static T *FindQuestInState(const Type *type, QuestModelState state) {
    // Quests in another state are skipped, and the search goes on to the next one. The cast comes
    // first, so that a quest is dereferenced only when the cast has succeeded. A subclass of the
    // wanted class has another Type and is passed over. A null type matches no quest, since the
    // address of a Type object is never null.
    for (IQuestModel *quest : FindModels<IQuestModel, IQuestModelManager>()) {
        const auto found = dynamic_cast<T *>(quest);
        if (found && &Type::OfObject(*quest) == type && quest->State() == state)
            return found;
    }
    return nullptr;
}

// Passes if the first quest of the class that is in progress agrees to show its start popup. If
// that one declines, a second quest in progress isn't asked.
class EventModelCanShowEventStartValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const auto quest = FindQuestInState<IEventStartPopup>(questTypeName, QuestModelState::InProgress);
        return quest && quest->CanShowEventStartPopup();
    }

    static void Describe(TypeDescription<EventModelCanShowEventStartValidator> type) {
        type.Base<AssetValidator>().Fields<&EventModelCanShowEventStartValidator::questTypeName>();
    }

private:
    // While this is null, FindQuestInState finds nothing and the validator fails.
    const Type *questTypeName = nullptr;
};
DESCRIBED_TYPE(EventModelCanShowEventStartValidator, "Tarrowby.EventModelCanShowEventStartValidator")

class SequencedQuestComingSoonPopupValidator final : public AssetValidator {
public:
    bool IsValid() override {
        // The same search as for the start popup, but among locked quests, as the player can't
        // have begun a quest that is announced as coming soon.
        const auto quest = FindQuestInState<IComingSoon>(questTypeName, QuestModelState::Locked);
        return quest && quest->CanShowComingSoon();
    }

    static void Describe(TypeDescription<SequencedQuestComingSoonPopupValidator> type) {
        type.Base<AssetValidator>().Fields<&SequencedQuestComingSoonPopupValidator::questTypeName>();
    }

private:
    const Type *questTypeName = nullptr;
};
DESCRIBED_TYPE(SequencedQuestComingSoonPopupValidator, "Tarrowby.SequencedQuestComingSoonPopupValidator")

// --- About an event's content: whether it is on the device ---

class EventFeatureServiceReadyValidator final : public AbstractEventModelValidator {
public:
    // The model is ignored, so the answer is the same for every event. Taking one anyway lets this
    // validator stand in a list beside those that judge the event, as in
    // RequireEventModelValidator.
    bool IsDataValid(IEventModel *const &) override { return IsFeatureReady(FeatureType); }

    static void Describe(TypeDescription<EventFeatureServiceReadyValidator> type) {
        type.Base<AbstractEventModelValidator>().Fields<&EventFeatureServiceReadyValidator::FeatureType>();
    }

private:
    const Type *FeatureType = nullptr;
};
DESCRIBED_TYPE(EventFeatureServiceReadyValidator, "Tarrowby.EventFeatureServiceReadyValidator")

class EventFeatureServiceBundleOnlyReadyValidator final : public AbstractEventModelValidator {
public:
    bool IsDataValid(IEventModel *const &) override {
        const auto features = FindService<FeatureService>();
        // Without a feature service the check fails. The flag is handed on with the question, so
        // the check may have a side effect: it can fail now, have the bundle fetched, and pass
        // when it is asked again later.
        return features && features->IsBundleOnlyFeatureReady(bundleName, startDownloadIfNotLoaded);
    }

    static void Describe(TypeDescription<EventFeatureServiceBundleOnlyReadyValidator> type) {
        using Self = EventFeatureServiceBundleOnlyReadyValidator;
        type.Base<AbstractEventModelValidator>().Fields<&Self::bundleName, &Self::startDownloadIfNotLoaded>();
    }

private:
    std::string bundleName;
    // Off by default, so that a plain check doesn't cause a download.
    bool startDownloadIfNotLoaded = false;
};
DESCRIBED_TYPE(EventFeatureServiceBundleOnlyReadyValidator, "Tarrowby.EventFeatureServiceBundleOnlyReadyValidator")

class EventFeatureServiceMultiBundleOnlyReadyValidator final : public AbstractEventModelValidator {
public:
    bool IsDataValid(IEventModel *const &) override {
        const auto features = FindService<FeatureService>();
        // Asks about all the names in one call and gets a single answer, so the validator can't
        // tell which bundle is absent.
        return features && features->AreBundlesReady(featureNames, startDownloadIfNotLoaded);
    }

    static void Describe(TypeDescription<EventFeatureServiceMultiBundleOnlyReadyValidator> type) {
        using Self = EventFeatureServiceMultiBundleOnlyReadyValidator;
        type.Base<AbstractEventModelValidator>().Fields<&Self::featureNames, &Self::startDownloadIfNotLoaded>();
    }

private:
    std::vector<std::string> featureNames;
    bool startDownloadIfNotLoaded = false;
};
DESCRIBED_TYPE(EventFeatureServiceMultiBundleOnlyReadyValidator,
               "Tarrowby.EventFeatureServiceMultiBundleOnlyReadyValidator")

}
