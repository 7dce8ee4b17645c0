#include "Game/EventKit/Quests/BaseQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelStateManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Foundation/Describe.h"
#include "GameServices/data/Data.h"
#include "GameServices/quest/DefaultQuestManager.h"

namespace Tarrowby {

using namespace Norvex;

BaseQuestModel::~BaseQuestModel() = default;

// Keys in the quest's state: SEEN_PROGRESS for the progress that the player has seen last, NEWS for what has happened
// since: COMPLETION or STEP.
static constexpr std::string_view SEEN_PROGRESS = "seenProgress", NEWS = "news";
static constexpr std::string_view COMPLETION = "completion", STEP = "step";

static void StoreNews(BaseQuestModel &quest, std::string_view news) {
    if (quest.GetStateData<std::string>(NEWS, "") != news)
        quest.SetStateData(NEWS, news);
}
// Removes the seen progress from a locked quest's record. Otherwise the record would be kept after the event, as if the
// player had taken part.
static void ForgetSeenProgress(const Dictionary &record) {
    const Dictionary data = DictionaryAt(record, BaseQuestModel::DATA_PATH);
    if (!data)
        return;
    data.Remove(SEEN_PROGRESS);
    if (data.IsEmpty())
        record.Remove(BaseQuestModel::DATA_PATH);
}
static void StoreSeenProgress(BaseQuestModel &quest, float progress) {
    if (quest.State() == QuestModelState::Locked)
        ForgetSeenProgress(quest.StateObject());
    else if (quest.GetStateData<float>(SEEN_PROGRESS, -1) != progress)
        quest.SetStateData(SEEN_PROGRESS, double(progress)); // Files keep too few digits of a float.
}

void BaseQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                QuestModelManager &questModelManager) {
    AbstractQuestModel::Initialize(id, questManager, questModelManager);
    knownRecord = questManager.GetQuestState(id);
    // Handlers run in the order in which they were added: first the subquests begin anew, then this quest, then its
    // badges check it. When BeginAnew adds this handler again, it keeps its place.
    Services::Event()->AddEventHandler<FinishUserStateChangeEvent>(this, &BaseQuestModel::OnFinishUserStateChangeEvent);
    InitializeComponents();
    InitializeServices();
    // If the game was closed before the player saw his latest progress, he still gets to see it.
    const auto seen = GetStateData<float>(SEEN_PROGRESS, -1);
    const auto news = GetStateData<std::string>(NEWS, "");
    RefreshLastProgress();
    if (seen >= 0) {
        lastProgress = seen;
        StoreNews(*this, news);
        StoreSeenProgress(*this, seen);
        previouslyCompleted = news == COMPLETION;
        SetMilestoneReached(!news.empty());
    }
    AddEventListeners();
}

bool BaseQuestModel::HasOtherRecord() const {
    const Dictionary record = questManager().GetQuestState(Id());
    // Null doesn't count as another record: then the manager has dropped the record, since the quest has no definition
    // any more.
    return record && record != knownRecord;
}

void BaseQuestModel::OnFinishUserStateChangeEvent() {
    if (!HasOtherRecord())
        return;
    const Dictionary former = std::exchange(knownRecord, questManager().GetQuestState(Id()));
    if (!LevelStateManager::IsInLevel())
        return BeginAnew();
    // Waits for the map: BeginAnew would take the running level for one that was cut short when the game was closed. If
    // the record's content is unchanged, the model just goes on.
    if (!former || !gs::data::Data::GetDelta(former, knownRecord).IsEmpty())
        handlers.Add<MapReady>(this, &BaseQuestModel::BeginAnew);
}

// Initialises the same object again, since popups, badges and purchases under way still use it.
void BaseQuestModel::BeginAnew() {
    RemoveEventListeners();
    Initialize(Id(), questManager(), questModelManager());
}

void BaseQuestModel::AddEventListeners() {
    handlers.Add<QuestModelActivated>(this, &BaseQuestModel::OnQuestModelActivated);
    handlers.Add<QuestModelCompleted>(this, &BaseQuestModel::OnQuestModelComplete);
    handlers.Add<QuestModelRemoved>(this, &BaseQuestModel::OnQuestModelRemoved);
    questManager().OnQuestStateChanged.Add(Delegate(this, &BaseQuestModel::OnQuestStateChange));
}

void BaseQuestModel::RemoveEventListeners() {
    handlers.Remove();
    questManager().OnQuestStateChanged.Remove(Delegate(this, &BaseQuestModel::OnQuestStateChange));
}

// --- Values by name ---

static Dictionary MakeDictionaryAt(const Dictionary &place, std::string_view key) {
    if (!DictionaryAt(place, key))
        place.Set(key, Dictionary());
    return DictionaryAt(place, key);
}

void BaseQuestModel::Write(std::string_view area, std::initializer_list<std::string_view> keyPath,
                           std::string_view name, const Value &value) {
    auto *manager = dynamic_cast<gs::quest::DefaultQuestManager *>(&questManager());
    if (!manager)
        return;
    if (const Dictionary record = manager->GetQuestState(Id())) {
        Dictionary place = MakeDictionaryAt(record, area);
        for (const std::string_view key : keyPath)
            place = MakeDictionaryAt(place, key);
        place.Set(name, value);
    }
    OnSetStateDataComplete(*manager);
}

void BaseQuestModel::OnSetStateDataComplete(gs::quest::DefaultQuestManager &manager) {
    manager.SetIsDirty(true);
    manager.Update();
}

// --- Progress ---

float BaseQuestModel::Progress() const { return previouslyCompleted ? 1 : AbstractQuestModel::Progress(); }

void BaseQuestModel::RefreshLastProgress() {
    previouslyCompleted = false;
    previouslyExpired = false;
    SetMilestoneReached(false);
    lastProgress = Progress();
    StoreNews(*this, "");
    StoreSeenProgress(*this, lastProgress);
}

int64_t BaseQuestModel::TimeLeft() const { return std::max<int64_t>(0, AbstractQuestModel::TimeLeft()); }

static std::string MainQuestOf(const IQuestModel &quest) {
    return Lenient<std::string>(quest.Config(), BaseQuestModel::MAIN_QUEST).value_or("");
}
std::string BaseQuestModel::MainQuestId() const { return MainQuestOf(*this); }

// --- Changes of state ---

void BaseQuestModel::Activate() {
    previouslyCompleted = false;
    previouslyExpired = false;
    SetMilestoneReached(false);
    StoreNews(*this, "");
    StoreSeenProgress(*this, lastProgress);
    SetLastCompletionTracked(-1);
}

void BaseQuestModel::OnQuestModelActivated(QuestModelActivated &event) {
    if (event.QuestModel != this)
        return;
    Activate();
    Services::Async()->AtEndOfFrame(Delegate(this, &BaseQuestModel::TrackActivation));
}

void BaseQuestModel::OnQuestModelComplete(QuestModelCompleted &event) {
    if (event.QuestModel != this) {
        if (event.QuestModel && MainQuestOf(*event.QuestModel) == Id()) {
            SetMilestoneReached(true);
            StoreNews(*this, STEP);
        }
        return;
    }
    previouslyCompleted = true;
    SetMilestoneReached(true);
    StoreNews(*this, COMPLETION);
    TrackCompletion();
    GameAchievementEvent achieved;
    achieved.AchievementId = Id();
    Services::Event()->Dispatch(achieved);
}

void BaseQuestModel::OnQuestModelRemoved(QuestModelRemoved &event) {
    if (event.QuestModel != this)
        return;
    RemoveEventListeners();
    Services::Event()->RemoveEventHandler<FinishUserStateChangeEvent>(this,
                                                                      &BaseQuestModel::OnFinishUserStateChangeEvent);
}

void BaseQuestModel::OnQuestStateChange(const gs::quest::QuestEventArgs &event) {
    if (event.Id == Id() && State() == QuestModelState::Expired)
        previouslyExpired = true;
    Services::Event()->Dispatch<QuestModelStateChangeEvent>();
}

void BaseQuestModel::TrackActivation() {
    if (auto *tracking = GetComponent<IEventTracking>())
        tracking->Activate(*this);
}
void BaseQuestModel::TrackCompletion() {
    if (auto *tracking = GetComponent<IEventTracking>())
        tracking->Complete(*this);
}

void BaseQuestModel::Describe(TypeDescription<BaseQuestModel> type) {
    type.Base<AbstractQuestModel>().Abstract().Mark(EventSettings().Has<int32_t>(
        "steps", "isFeatured", "priority", "mapBadgePriority", "popupPriority", "welcomeScreenPriority"));
}

}
