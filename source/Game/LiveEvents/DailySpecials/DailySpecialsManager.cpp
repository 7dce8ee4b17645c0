/*
 * Keeps a list of loaded task definitions and draws from it at random to fill the sub-quests,
 * whose ids double as difficulties. Bus events drive it: a sub-quest about to be activated gets a
 * new task, a reset one loses its task, and a validation begins running sub-quests again if their
 * task is unusable. The event paths refresh the definitions before they draw, at most once a
 * frame, so that the goals fit the player's state.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialsManager.h"

#include "Game/LiveEvents/DailySpecials/DailySpecialsQuestModels.h"
#include "Game/Player/User.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// One day in seconds.
static constexpr int64_t resetPeriod = 86400;

DailySpecialsManager::DailySpecialsManager(const Config &config) {
    using Self = DailySpecialsManager;
    // A definition that doesn't load is left out, so the list can be shorter than the
    // configuration.
    for (const WeakReference &definition : config.definitions)
        Services::Asset()->Load<BaseDailySpecialsDefinition>(definition)->WithValue({this, [this](const auto &loaded) {
                                                                                         if (loaded)
                                                                                             definitions.push_back(
                                                                                                 loaded);
                                                                                     }});
    handlers.Add<FinishUserStateChangeEvent>(this, &Self::ValidateDailySpecials);
    handlers.Add<QuestStateControllerCheckComplete>(this, &Self::ValidateDailySpecials);
    handlers.Add<QuestStateReset>(this, &Self::OnReset);
    handlers.Add<QuestStateBeforeActivated>(this, &Self::OnBeforeActivated);
}

DailySpecialsQuestModel *DailySpecialsManager::questModel() const {
    // A missing quest service and a missing quest look the same to callers: both give null, on
    // which the event handlers do nothing.
    const ServiceRef<IQuestModelManager> quests;
    return quests ? quests->GetFirstQuest<DailySpecialsQuestModel>() : nullptr;
}
DailySpecialsSubQuestModel *DailySpecialsManager::GetSubQuestModel(std::string_view id) const {
    const ServiceRef<IQuestModelManager> quests;
    // The cast also gives null for an id that belongs to another type of quest.
    return quests ? dynamic_cast<DailySpecialsSubQuestModel *>(quests->GetById(id)) : nullptr;
}
BaseDailySpecialsDefinition *DailySpecialsManager::GetDefinition(std::string_view name) const {
    // Compares the run-time class name of each asset with the given name. If two assets share a
    // class, the first in the list is found.
    const auto found =
        std::ranges::find(definitions, name, [](const auto &definition) { return Type::OfObject(*definition).Name(); });
    return found == definitions.end() ? nullptr : found->Get();
}

// --- Tasks ---

void DailySpecialsManager::Generate(const std::string &difficulty) {
    std::vector<BaseDailySpecialsDefinition *> bucket;
    for (const auto &definition : definitions)
        if (definition->IsAvailable(difficulty))
            bucket.push_back(definition.Get());
    TypedLogger &logger = Services::GetLogger<DailySpecialsManager>();
    if (bucket.empty())
        return logger.Error(Format("DailySpecials.generate({0}) returned empty list", difficulty));
    // The size itself is passed as the upper bound, so the draw relies on CreateInt never
    // returning it: with three kinds the index must be 0, 1 or 2.
    BaseDailySpecialsDefinition &drawn = *bucket[size_t(random.CreateInt(0, int32_t(bucket.size())))];
    DailySpecialsSubQuestModel *subQuest = GetSubQuestModel(difficulty);
    if (!subQuest)
        return logger.Error(Format("DailySpecials.generate({0}) subQuestModel not found", difficulty));
    drawn.GenerateDailySpecialsData(difficulty, *subQuest);
    ServiceRef<User>()->ApplyChanges();
}

// Several sub-quests can be filled in one frame and then share one refresh. A change to the
// player's state later in that frame is picked up only by a call in a later frame.
void DailySpecialsManager::RefreshDefinitions() {
    if (refreshedThisFrame)
        return;
    refreshedThisFrame = true;
    Services::Async()->OnNextFrame({this, [this] { refreshedThisFrame = false; }});
    for (const auto &definition : definitions)
        definition->Refresh();
}

void DailySpecialsManager::ValidateDailySpecials() {
    // Only sub-quests in progress are repaired, so a locked or finished one keeps what it has.
    DailySpecialsQuestModel *specials = questModel();
    if (!specials || isValidating)
        return;
    isValidating = true;
    try {
        specials->UpdateNextResetTimeOnVars();
        for (const std::string &id : specials->SubQuestIds()) {
            DailySpecialsSubQuestModel *task = GetSubQuestModel(id);
            if (!task || task->State() != QuestModelState::InProgress ||
                (task->IsValid() && GetDefinition(task->Type())))
                continue;
            // The callback captures id by reference, so BeginAgain has to run it before this
            // iteration ends.
            task->BeginAgain([this, &id] {
                RefreshDefinitions();
                Generate(id);
            });
        }
    } catch (const std::exception &) {
        // Logging the exception instead of passing it on lets the flag below be cleared; otherwise
        // no later validation would run.
        CaughtExceptionLogger::Error<DailySpecialsManager>();
    }
    isValidating = false;
}

// --- Daily reset ---

int64_t DailySpecialsManager::LastResetTime() const {
    // With an offset of 3600 and a time of 90000, today's reset is 86400 + 3600 = 90000, which has
    // just been reached and is the result. At 89999 it is still ahead, so the result is a day
    // earlier, 3600.
    const int64_t now = TimeFormat::NowCached();
    const DailySpecialsQuestModel *specials = questModel();
    const int64_t today = now - now % resetPeriod + (specials ? specials->ResetTimeInSecondsFromMidnight() : 0);
    return now >= today ? today : today - resetPeriod;
}
// For an offset within the day this is later than now, even at the very moment of a reset.
int64_t DailySpecialsManager::NextResetTime() const { return LastResetTime() + resetPeriod; }

// Lets the handlers ignore events whose key isn't one of the daily sub-quests. Without a main
// quest, no key is.
bool DailySpecialsManager::IsSubQuest(const std::string &id) const {
    const DailySpecialsQuestModel *specials = questModel();
    return specials && std::ranges::count(specials->SubQuestIds(), id);
}
void DailySpecialsManager::OnBeforeActivated(QuestStateBeforeActivated &event) {
    if (!IsSubQuest(event.Key))
        return;
    RefreshDefinitions();
    Generate(event.Key);
}
void DailySpecialsManager::OnReset(QuestStateReset &event) {
    if (IsSubQuest(event.Key))
        Reset(event.Key);
}
void DailySpecialsManager::Reset(const std::string &key) {
    // The main quest's reset time is renewed even if the key has no sub-quest model.
    if (DailySpecialsQuestModel *specials = questModel())
        specials->UpdateNextResetTimeOnVars();
    if (DailySpecialsSubQuestModel *task = GetSubQuestModel(key))
        task->Reset();
}

void DailySpecialsManager::Config::Describe(TypeDescription<Config> type) { type.Fields<&Config::definitions>(); }
void DailySpecialsManager::Describe(TypeDescription<DailySpecialsManager> type) {
    type.Interface<IDailySpecialsManager>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
void DailySpecialsManagerInstaller::SetConfigurationObject() {
    // Hands over a copy, so the service's configuration doesn't depend on the installer's
    // lifetime.
    Services().SetServiceConfigurationObject<IDailySpecialsManager>(
        std::make_shared<DailySpecialsManager::Config>(config));
}
void DailySpecialsManagerInstaller::Describe(TypeDescription<DailySpecialsManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<IDailySpecialsManager, DailySpecialsManager>>()
        .Fields<&DailySpecialsManagerInstaller::config>();
}
DESCRIBED_TYPE(DailySpecialsManager, "Tarrowby.DailySpecialsManager")
DESCRIBED_TYPE(DailySpecialsManagerInstaller, "Tarrowby.DailySpecialsManagerInstaller")

}
