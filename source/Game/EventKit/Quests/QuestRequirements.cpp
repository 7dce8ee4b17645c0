#include "Game/Configuration/Constants/Currencies.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"

namespace Tarrowby {

using namespace Norvex;

// The base of requirements for a quest's change of state. The quest's definition lists them by the names of their
// assets, each with the value that it asks for: {"stateChangeRules": {"InProgress": {"MinLevel": 25}}}.
template <typename Self>
struct QuestRequirement : ContextualAssetValidator {
    bool IsDataValid(const IContext *const &context) override {
        const Value *wanted = context && context->Data() ? context->Data().Find(GenericContext::OBJ_KEY) : nullptr;
        return wanted && Self::IsMet(*wanted);
    }
    static void Describe(TypeDescription<Self> type) { type.template Base<ContextualAssetValidator>(); }
};

// Holds if the player has fewer coins than this number; 0 is no limit.
struct MaxCoinsRequirement final : QuestRequirement<MaxCoinsRequirement> {
    static bool IsMet(const Value &wanted) {
        const auto limit = Convert<int32_t>(wanted);
        return limit == 0 ||
               ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity() < limit;
    }
};
DESCRIBED_TYPE(MaxCoinsRequirement, "Tarrowby.MaxCoinsRequirement")

struct MinLevelRequirement final : QuestRequirement<MinLevelRequirement> {
    static bool IsMet(const Value &wanted) { return ServiceRef<User>()->UnlockedLevel() >= Convert<int32_t>(wanted); }
};
DESCRIBED_TYPE(MinLevelRequirement, "Tarrowby.MinLevelRequirement")

// Holds if the player's status is in the list. The statuses are "NonPayer", "Lapsed", "Active" and "Neutral".
struct PayerStatusRequirement final : QuestRequirement<PayerStatusRequirement> {
    static bool IsMet(const Value &wanted) {
        const Value payer = NameOf(ServiceRef<User>()->GetComponent<Stats>()->Purchase().PayerType());
        return wanted.IsList() && std::ranges::count(wanted.AsList().Items(), payer) > 0;
    }
};
DESCRIBED_TYPE(PayerStatusRequirement, "Tarrowby.PayerStatusRequirement")

// Holds if the feature's bundle is on the device. Nothing is downloaded for this.
struct BundleOnlyFeatureIsLoadedRequirement final : QuestRequirement<BundleOnlyFeatureIsLoadedRequirement> {
    static bool IsMet(const Value &wanted) {
        const std::string feature = Convert<std::string>(wanted);
        return feature.find_first_not_of(" \t") != std::string::npos &&
               ServiceRef<FeatureService>()->IsBundleOnlyFeatureReady(feature, false);
    }
};
DESCRIBED_TYPE(BundleOnlyFeatureIsLoadedRequirement, "Tarrowby.BundleOnlyFeatureIsLoadedRequirement")

class QuestStateControllerEnhancedInstaller final : public QuestStateControllerInstaller {
public:
    static void Describe(TypeDescription<QuestStateControllerEnhancedInstaller> type) {
        type.Base<QuestStateControllerInstaller>()
            .Fields<&QuestStateControllerEnhancedInstaller::questStateChangeRequirements>();
    }

private:
    void BindService() override {
        QuestStateControllerInstaller::BindService();
        for (const Ref<ContextualAssetValidator> &requirement : questStateChangeRequirements)
            ServiceRef<QuestStateChangeRules>()->RegisterRequirement(requirement->Name(), requirement);
    }

    std::vector<Ref<ContextualAssetValidator>> questStateChangeRequirements;
};
DESCRIBED_TYPE(QuestStateControllerEnhancedInstaller, "Tarrowby.QuestStateControllerEnhancedInstaller")

// --- Validators for popups that wait for an event's progress ---

class MilestoneReachedPopupValidator final : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        return FindInEvents<IProgressEvent>([](IProgressEvent &event) { return event.MilestoneReached(); });
    }
    static void Describe(TypeDescription<MilestoneReachedPopupValidator> type) {
        type.Base<SequencedEventPopupValidator>();
    }
};
DESCRIBED_TYPE(MilestoneReachedPopupValidator, "Tarrowby.MilestoneReachedPopupValidator")

class QuestStateAbleToCompletePopupValidator final : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        return FindInEvents<IQuestModel>(
            [](IQuestModel &quest) { return quest.State() == QuestModelState::AbleToComplete; });
    }
    static void Describe(TypeDescription<QuestStateAbleToCompletePopupValidator> type) {
        type.Base<SequencedEventPopupValidator>();
    }
};
DESCRIBED_TYPE(QuestStateAbleToCompletePopupValidator, "Tarrowby.QuestStateAbleToCompletePopupValidator")

}
