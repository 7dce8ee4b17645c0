/*
 * Runs a timed event in which pieces collected in levels fill jars, and full shelves of jars pay
 * rewards. Populate picks the latest start time, moves the stored phase on and loads the jars and
 * reward bundles if needed; apart from it, only OptIn changes the phase. The end of a level leads
 * through OnLevelEnd and OnProgress to FillJars, then CollectAndReward counts each newly full jar
 * and PayShelf pays a full shelf. activeJars and collectedJars share their objects with jarQueue,
 * so a jar that comes round again is the same object. After a restart they are rebuilt from stored
 * positions in the queue.
 */
#include "Game/Jars/ZivozirJarPombleModel.h"

#include "Game/Jars/ZivozirJarPombleTracking.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/User.h"
#include "Game/UI/Templates/UITemplateComponent.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

// The key of the phase in which the player last saw the event's popup.
static constexpr std::string_view SHOWN_STATE = "shownState";

static void ReportJarError(std::string_view tag, const std::string &message) {
    Services::GetLogger<ZivozirJarPombleModel>().Error({message, CallSite(tag, std::source_location::current())});
}

// Division that allows a whole of 0, which designers write if there are no shelves or no cabinets.
static int32_t PerWhole(int32_t count, int32_t whole) { return whole == 0 ? 0 : count / whole; }
// With a whole of 0 the count is returned unchanged, which BundleAt relies on to find no bundle
// when none may repeat.
static int32_t Remainder(int32_t count, int32_t whole) { return whole == 0 ? count : count % whole; }

// Copies the id and the name, so the context doesn't refer to the model later. PayShelf counts the
// shelf from 1.
ZivozirJarPombleModel::ShelfRewardContext::ShelfRewardContext(const ZivozirJarPombleModel &model, int32_t shelf)
    : id(Format("{0}_Shelf_{1}", model.Id(), shelf)), displayName(model.DisplayName()) {}

// --- Setup ---

void ZivozirJarPombleModel::Initialize(std::string id, Entry config, StateData state) {
    BaseAchievementModel::Initialize(std::move(id), std::move(config), std::move(state));
    // Until the time is known, UpdateModelState leaves the phase alone, so OnTimeKnown has to
    // populate again. The call of Populate below still loads the jars of the phase that was
    // stored.
    if (!ServersTime::IsKnown())
        ServersTime::BecameKnown().Add(Delegate(this, &ZivozirJarPombleModel::OnTimeKnown));
    Populate();
}

void ZivozirJarPombleModel::InitializeComponents() {
    BaseAchievementModel::InitializeComponents();
    UITemplateComponent::LoadUITemplateComponentAssets(*this);
    // The getters of the settings read defaults even when the configuration has a value, so it
    // must be set before any of them is called. It doesn't own its target; ownDefaults keeps the
    // substitute alive.
    defaults = GetComponent<ZivozirJarPombleDefaultConfig>();
    if (defaults)
        return;
    ownDefaults = CreateAsset<ZivozirJarPombleDefaultConfig>();
    defaults = ownDefaults.get();
}

void ZivozirJarPombleModel::AddEventListeners() {
    BaseAchievementModel::AddEventListeners();
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &ZivozirJarPombleModel::OnLevelPreWin);
    handlers.Add<MatchGame::LevelLoseEvent>(this, &ZivozirJarPombleModel::OnLevelLost);
    handlers.Add<MatchGame::LevelQuitEvent>(this, &ZivozirJarPombleModel::OnLevelQuit);
    handlers.Add<MatchGame::LevelLoadComplete>(this, &ZivozirJarPombleModel::OnLevelLoad);
    handlers.Add<AchievementRefreshEvent>(this, &ZivozirJarPombleModel::OnRefresh);
}

void ZivozirJarPombleModel::OnAchievementUpdated(AchievementUpdatedEvent &event) {
    BaseAchievementModel::OnAchievementUpdated(event);
    if (!IsEventConfigUpdate(event))
        return;
    // Makes Populate read the jars and rewards again from the new configuration. The progress
    // survives, as PopulateJars restores it from the stored state.
    populated = false;
    TryPopulate();
}

void ZivozirJarPombleModel::OnRefresh(AchievementRefreshEvent &event) {
    // A refresh without a model is meant for all events.
    if (!event.Model || event.Model->Id() == Id())
        TryPopulate();
}

FeaturedEventType ZivozirJarPombleModel::IsFeatured() const {
    return FeaturedEventType(ConfigData<int32_t>("isFeatured", defaults->isFeatured));
}

// The model owns the source. The pointer is good only until PayShelf or OnStart replaces the
// context, so fetch it anew rather than keep it. Before the first full shelf the context gets
// shelf 0.
IRewardSource *ZivozirJarPombleModel::RewardSource() {
    if (!rewardContext)
        rewardContext = std::make_shared<ShelfRewardContext>(*this, PerWhole(JarsCompleted(), JarsPerShelf()));
    return rewardContext.get();
}

// --- Phases ---

void ZivozirJarPombleModel::TryPopulate() {
    try {
        Populate();
    } catch (...) {
        CaughtExceptionLogger::Error<ZivozirJarPombleModel>();
    }
}

// The order matters: the phase is judged by startTime, and OnStart may clear populated, so both
// come before the check for missing jars. populated is set only after both loads, so an exception
// in one of them lets the next call try again. An inactive event loads nothing.
void ZivozirJarPombleModel::Populate() {
    const ModelState before = CurrentState();
    SelectStartTime();
    UpdateModelState();
    const ModelState state = CurrentState();
    const bool isMissing = !populated && state != ModelState::INACTIVE;
    if (isMissing) {
        PopulateJars();
        PopulateRewards();
        progressToShow |= state == ModelState::OPTIN || state == ModelState::RESULTS;
        populated = true;
    }
    if (isMissing || state != before)
        ServiceRef<User>()->ApplyChanges();
}

// Takes the latest start strictly before the moment, in whatever order the list is. With starts at
// 100, 200 and 300, the moment 200 gives 100. Values that can't be converted count as 0, which is
// also the result if there is no earlier start.
static int64_t LastBefore(int64_t moment, const List &startTimes) {
    int64_t last = 0;
    for (const Value &time : startTimes) {
        const int64_t start = TryConvert<int64_t>(time).value_or(0);
        if (start < moment)
            last = std::max(last, start);
    }
    return last;
}

void ZivozirJarPombleModel::SelectStartTime() { startTime = LastBefore(TimeFormat::NowCached(), StartTimes()); }

void ZivozirJarPombleModel::OnTimeKnown(TimeSpan ahead) {
    // The player joined by a clock that wasn't confirmed yet, so both the run and the time of
    // joining are corrected, once. If ahead is 60 seconds, a stored 1000 becomes 1060. This must
    // precede TryPopulate, which compares that time with the present.
    if (std::exchange(hasOptedInEarly, false)) {
        SelectStartTime();
        SetStateData("joinedRun", startTime);
        SetStateData("optInTime", OptInTime() + int64_t(ahead.TotalSeconds()));
    }
    TryPopulate();
}

// Waits for the player's fresh state: with another device, he may have joined the next run, or seen the results of this
// one.
void ZivozirJarPombleModel::AwaitFreshState() {
    // The flag lets only one callback wait at a time, however often Populate is called meanwhile.
    if (!std::exchange(isAwaitingState, true))
        WhenStateIsFresh({this, [this] {
                              // Cleared first, because TryPopulate may have to wait for a fresh
                              // state again.
                              isAwaitingState = false;
                              TryPopulate();
                          }});
}

// Each case makes one step at most, so an event that is far behind catches up over several calls
// of Populate.
void ZivozirJarPombleModel::UpdateModelState() {
    if (!ServersTime::IsKnown())
        return;
    if (!IsStateFresh())
        return AwaitFreshState();
    const int64_t now = TimeFormat::NowCached();
    // An earlier launch may have stored these times by a clock that was ahead.
    if (OptInTime() > now)
        SetStateData("optInTime", now);
    // A time in the future would prolong the phase that is measured from it. For optInTime, it
    // could also keep the next run from being offered.
    if (ResultsTime() > now)
        SetStateData("resultsTime", now);
    switch (CurrentState()) {
    // Offers a run only if the player hasn't joined since its start. With a start at 1000 and 500
    // seconds to opt in, a player who last joined at 300 gets the offer at 1200, but one who
    // joined at 1100 and has finished doesn't. Before the first run startTime is 0, so the first
    // condition fails.
    case ModelState::INACTIVE:
        if (OptInTime() < startTime && ServiceRef<User>()->UnlockedLevel() >= MinLevel() &&
            now < startTime + OptInSeconds())
            OnStart();
        return;
    // Measured from the latest start, so an old invitation carries over if the next run has begun
    // by now.
    case ModelState::OPTIN:
        if (startTime + OptInSeconds() < now)
            OnEnd();
        return;
    // Counted from the moment of joining, not from the start of the run, so late players get the
    // full duration too.
    case ModelState::ACTIVE:
        if (OptInTime() + Duration() < now)
            OnResults();
        return;
    case ModelState::RESULTS:
        if (ResultsTime() + ViewResultsSeconds() < now)
            OnEnd();
        return;
    }
}

// Clears what belongs to one run. The high score and the time of the last opt-in stay, as later
// runs are compared with them. Resetting the shown state lets the popup open for the invitation.
void ZivozirJarPombleModel::OnStart() {
    SetCurrentState(ModelState::OPTIN);
    SetStateData("jarsCompleted", 0);
    SetStateData("nextJarIndex", 0);
    SetStateData("activeJarsInfo", List());
    SetStateData("collectedJarsList", List());
    SetStateData(SHOWN_STATE, int32_t(ModelState::INACTIVE));
    // The jars of the previous run are still here if the game hasn't been restarted.
    populated = false;
    activeJars.clear();
    collectedJars.clear();
    progressJarIndexQueue.clear();
    rewardContext = nullptr;
    NewHighScoreJustReached = false;
}

// Doesn't check the phase, so call it only during OPTIN. joinedRun takes the start that the last
// Populate has selected, and hasOptedInEarly tells OnTimeKnown to correct both times if the clock
// isn't confirmed yet.
void ZivozirJarPombleModel::OptIn() {
    SetCurrentState(ModelState::ACTIVE);
    SetStateData("optInTime", TimeFormat::NowCached());
    SetStateData("joinedRun", startTime);
    hasOptedInEarly = !ServersTime::IsKnown();
    TrackStart();
    ServiceRef<User>()->ApplyChanges();
}

void ZivozirJarPombleModel::OnResults() {
    SetCurrentState(ModelState::RESULTS);
    SetStateData("resultsTime", TimeFormat::NowCached());
    TrackResults();
}

// The high score is raised only here, so that during the run and its results NewHighScore still
// compares with earlier runs. After an invitation that wasn't accepted, jarsCompleted is 0 and
// changes nothing.
void ZivozirJarPombleModel::OnEnd() {
    SetCurrentState(ModelState::INACTIVE);
    if (JarsCompleted() > JarsCompletedHighScore())
        SetStateData("jarsCompletedHighScore", JarsCompleted());
}

int64_t ZivozirJarPombleModel::StateTimeRemaining() const {
    switch (CurrentState()) {
    case ModelState::ACTIVE:
        return SecondsLeft(OptInTime() + Duration());
    case ModelState::RESULTS:
        return SecondsLeft(ResultsTime() + ViewResultsSeconds());
    default:
        return SecondsLeft(startTime + OptInSeconds());
    }
}

bool ZivozirJarPombleModel::WantsToBeShown() const {
    if (!CanShowComponents())
        return false;
    // An active event ignores the shown state and asks for its popup only when there is news or a
    // full jar to replace. In the other phases the stored number decides: after MarkShown in OPTIN
    // it is 1, so the popup stays away until RESULTS, which is 3.
    if (IsActive())
        return progressToShow || CompletedJarIndex() >= 0;
    return GetStateData<int32_t>(SHOWN_STATE, 0) != int32_t(CurrentState());
}

// Doesn't settle full jars: while the event is active, WantsToBeShown stays true until they are
// replaced.
void ZivozirJarPombleModel::MarkShown() {
    progressToShow = false;
    SetStateData(SHOWN_STATE, int32_t(CurrentState()));
    ServiceRef<User>()->ApplyChanges();
}

// --- Jar queue ---

void ZivozirJarPombleModel::PopulateJars() {
    // The open and collected jars point into the queue, so all three lists are rebuilt together.
    activeJars.clear();
    collectedJars.clear();
    jarQueue.clear();
    if (const List configured = JarQueue()) {
        for (const Value &settings : configured)
            jarQueue.push_back(std::make_shared<JarDefinition>(settings));
    } else {
        // Copies the jars, as filling them would otherwise change the designers' defaults.
        for (const JarDefinition &jar : defaults->jarQueue)
            jarQueue.push_back(std::make_shared<JarDefinition>(jar));
    }
    // The position in the queue is what the stored state uses to find a jar again.
    for (size_t i = 0; i < jarQueue.size(); ++i)
        jarQueue[i]->index = int32_t(i);

    // Skips unknown positions and a second jar of the same kind. The pieces are limited to the
    // jar's present amount, which the configuration may have lowered: 12 stored pieces become 10
    // in a jar for 10. shown starts at the same number, so that old pieces aren't counted up
    // again.
    for (const Value &info : ActiveJarsInfo()) {
        int32_t index = 0;
        int32_t collected = 0;
        ConfigReader(info).ReadDefaulted("index", index).ReadDefaulted("collected", collected);
        const Jar jar = QueuedJar(index);
        if (!jar || ListContainsJar(activeJars, *jar))
            continue;
        jar->collected = jar->shown = std::clamp(collected, 0, jar->Amount());
        activeJars.push_back(jar);
    }
    // Fills up the open places, in a new run all of them, and gives up once AddActiveJar finds
    // nothing. Each added jar has moved nextJarIndex on, so the jars must be stored as well, or
    // the next launch would pass over them.
    const size_t restored = activeJars.size();
    while (int32_t(activeJars.size()) < ActiveJarsCount() && AddActiveJar(activeJars.size()))
        ;
    if (activeJars.size() > restored)
        SaveActiveJars();

    // The same position may occur several times, as the end of the queue repeats. An unreadable
    // entry becomes -1, which QueuedJar logs and rejects.
    for (const Value &index : CollectedJarsList())
        if (const Jar jar = QueuedJar(TryConvert<int32_t>(index).value_or(-1)))
            collectedJars.push_back(jar);
}

// Each bundle pays one shelf, in order. A configured list replaces the defaults entirely.
void ZivozirJarPombleModel::PopulateRewards() {
    rewards.clear();
    const List configured = RewardsInfo();
    if (!configured) {
        for (const auto &bundle : defaults->rewards)
            rewards.push_back(bundle.rewards);
        return;
    }
    for (const Value &info : configured) {
        RewardModels bundle;
        ConfigReader::Into(info, bundle);
        rewards.push_back(std::move(bundle));
    }
}

ZivozirJarPombleModel::Jar ZivozirJarPombleModel::QueuedJar(int32_t index) const {
    if (index >= 0 && index < int32_t(jarQueue.size()))
        return jarQueue[index];
    ReportJarError("PopulateJars", Format("There is no jar {0} in the queue of {1}", index, jarQueue.size()));
    return nullptr;
}

// Sends an index past the end back to the jars that repeat. With 10 jars of which 3 repeat, 10
// becomes 7; with 0 to repeat, the last jar is used again. An empty queue gives 0, which is no
// valid position, so callers must check for that.
int32_t ZivozirJarPombleModel::JarQueueBounded(int32_t index) const {
    const auto count = int32_t(jarQueue.size());
    return index >= 0 && index < count ? index : std::max(0, count - std::max(1, NumJarRepeatFromEnd()));
}

// Compares what the jars hold, not their positions, and passes over empty places.
bool ZivozirJarPombleModel::ListContainsJar(const Jars &list, const JarDefinition &jar) {
    return std::ranges::any_of(list, [&](const Jar &other) { return other && other->HoldsTheSameAs(jar); });
}

// Looks for the next usable jar whose kind isn't open already, trying each position once. With 5
// jars of which 2 repeat, a search from 3 tries 3 and 4, comes back to 3 and fails. The queue is
// tested for emptiness first, because place would then lie outside wasTried.
bool ZivozirJarPombleModel::AddActiveJar(size_t activeIndex) {
    std::vector<bool> wasTried(jarQueue.size());
    int32_t place = JarQueueBounded(NextJarIndex());
    for (; !jarQueue.empty() && !wasTried[place]; place = JarQueueBounded(place + 1)) {
        wasTried[place] = true;
        const Jar &jar = jarQueue[place];
        if (!jar->IsUsable() || ListContainsJar(activeJars, *jar))
            continue;
        // A repeated jar is the same object as before and still holds its old pieces.
        jar->collected = jar->shown = 0;
        if (activeIndex < activeJars.size())
            activeJars[activeIndex] = jar;
        else
            activeJars.push_back(jar);
        SetStateData("nextJarIndex", JarQueueBounded(place + 1));
        return true;
    }
    ReportJarError("AddActiveJar", "Could not find a valid jar to activate!");
    return false;
}

// --- Full jars ---

ZivozirJarPombleModel::Jar ZivozirJarPombleModel::ActiveJar(int32_t jarIndex) const {
    return jarIndex >= 0 && jarIndex < int32_t(activeJars.size()) ? activeJars[jarIndex] : nullptr;
}

bool ZivozirJarPombleModel::IsJarComplete(int32_t i) const {
    const Jar jar = ActiveJar(i);
    return jar && jar->IsComplete();
}

// Counts jars that are full but still in their open places. JarsCompleted includes them already.
int32_t ZivozirJarPombleModel::NewJarsComplete() const {
    int32_t complete = 0;
    for (int32_t i = 0; i < ActiveJarsCount(); ++i)
        complete += IsJarComplete(i);
    return complete;
}

int32_t ZivozirJarPombleModel::CompletedJarIndex() const {
    for (int32_t i = 0; i < ActiveJarsCount(); ++i)
        if (IsJarComplete(i))
            return i;
    return -1;
}

bool ZivozirJarPombleModel::Replace(int32_t i) {
    if (!IsJarComplete(i))
        return false;
    // Empties the place first, so that the old jar doesn't keep another of its kind from being
    // chosen. If no jar can be found, the place stays empty and the result is still true.
    activeJars[i] = nullptr;
    AddActiveJar(i);
    return true;
}

bool ZivozirJarPombleModel::ReplaceCompletedJar() {
    // CompletedJarIndex gives -1 if no jar is full, and Replace then returns false.
    if (!Replace(CompletedJarIndex()))
        return false;
    Save();
    return true;
}

bool ZivozirJarPombleModel::ReplaceCompletedJars() {
    bool isReplaced = false;
    for (int32_t i = 0; i < ActiveJarsCount(); ++i)
        isReplaced |= Replace(i);
    if (isReplaced)
        Save();
    return isReplaced;
}

// --- Filling jars ---

void ZivozirJarPombleModel::OnLevelLoad() {
    // Drops what the previous level left behind, including a round of NextProgressJarIndex that
    // wasn't finished.
    progressToShow = false;
    debugFakeProgress = -1;
    progressJarIndexQueue.clear();
}

void ZivozirJarPombleModel::OnLevelEnd(bool isWon) {
    const ModelState state = CurrentState();
    if (state == ModelState::OPTIN || state == ModelState::RESULTS)
        progressToShow = true;
    // The run's time may be up although its phase hasn't changed yet.
    const bool isOver = StateTimeRemaining() < 0;
    if (IsActive() && !isOver && (isWon || CanProgressOnLoss()))
        OnProgress();
}

void ZivozirJarPombleModel::OnProgress() {
    const int32_t before = JarsCompleted();
    FillJars();
    const int32_t completed = JarsCompleted();
    if (completed > before)
        progressToShow = true;
    const int32_t highScore = JarsCompletedHighScore();
    // True only for the level that passes the record. With a record of 5, going from 4 to 7 jars
    // counts, but going on from 7 to 8 doesn't. A record of 0 means that there is none to beat.
    if (highScore > 0 && completed > highScore && before <= highScore) {
        NewHighScoreJustReached = true;
        TrackHighScore();
    }
    Save();
}

// Adds the level's progress to the jars. An error ends this early, but is only logged, so that OnProgress still saves
// the jars that were filled before it.
void ZivozirJarPombleModel::FillJars() {
    const ServiceRef<MatchGame::IBoardStatsCollector> boardStatsCollector;
    for (int32_t i = 0; i < ActiveJarsCount(); ++i) {
        if (i >= int32_t(activeJars.size()))
            return ReportJarError("OnProgress", Format("ActiveJarsCount: {0} is larger than activeJars.Count:{1} !",
                                                       ActiveJarsCount(), activeJars.size()));
        const Jar jar = activeJars[i];
        if (!jar)
            return ReportJarError("OnProgress", Format("activeJars[{0}] is null!", i));
        if (!boardStatsCollector)
            return ReportJarError("OnProgress", "boardStatsCollector is null!");
        // A jar that is already full has been counted, and stays until the popup puts a new one in its place.
        if (jar->IsComplete())
            continue;
        // Pieces beyond the amount are lost: a jar for 10 that holds 8 and gains 5 ends with 10.
        jar->collected = std::min(jar->Amount(), jar->collected + CurrentJarProgress(i));
        CollectAndReward(jar);
    }
}

// Call this only for a jar that wasn't full before its last pieces, since it counts any full jar
// it gets. FillJars and DebugFakeProgress both check that first.
void ZivozirJarPombleModel::CollectAndReward(const Jar &jar) {
    if (!jar->IsComplete())
        return;
    collectedJars.push_back(jar);
    const int32_t completed = JarsCompleted() + 1;
    SetStateData("jarsCompleted", completed);
    // Saved before any reward is paid, so that the jar can't count twice if paying fails.
    SaveActiveJars();
    SaveCollectedJars();
    TrackProgress();
    // With 3 jars per shelf, the sixth jar gives 6 % 3 == 0 and pays shelf 2. If there are no
    // shelves, nothing is paid.
    if (JarsPerShelf() != 0 && completed % JarsPerShelf() == 0)
        PayShelf(completed / JarsPerShelf());
}

void ZivozirJarPombleModel::PayShelf(int32_t shelf) {
    rewardContext = std::make_shared<ShelfRewardContext>(*this, shelf);
    // An older version of the game, on another device, doesn't store JoinedRun. Then the run follows from the time at
    // which the player has joined.
    const int64_t run = std::max(JoinedRun(), LastBefore(OptInTime(), StartTimes()));
    // With starts at 1000 and 2000, a stored run of 1000 and an opt-in at 2100 give run 2000.
    // Shelves are numbered through the whole run, not per cabinet, so the key names one payment,
    // and a shelf that has been paid under it isn't paid again.
    const std::string prize = Format("{0}/{1}/{2}", Id(), run, shelf);
    if (const RewardModels *bundle = BundleAt(shelf - 1); bundle && !PaidOnce::HasPaid(PaidOnce::QUEST, prize))
        PaidOnce::Pay(PaidOnce::QUEST, prize,
                      [&] { ServiceRef<IRewardService>()->ApplyAll(*bundle, rewardContext.get()); });
    TrackStart();
}

// Past the end, the last bundles repeat in turn. With 5 bundles of which 2 repeat, the indexes 5,
// 6 and 7 give 3, 4 and 3. If none repeat, the index stays past the end and the result is null.
// The pointer leads into rewards, so PopulateRewards makes it invalid.
const RewardModels *ZivozirJarPombleModel::BundleAt(int32_t index) const {
    const auto count = int32_t(rewards.size());
    const int32_t repeated = std::min(count, NumRewardsToLoopThroughFromEnd());
    if (index >= count)
        index = count + Remainder(index - count, repeated) - repeated;
    if (index >= 0 && index < count)
        return &rewards[index];
    ReportJarError("GetRewardBundle", Format("There is no reward bundle {0} among {1}", index, count));
    return nullptr;
}

RewardModels ZivozirJarPombleModel::GetRewardBundle(int32_t index) const {
    // With 4 shelves per cabinet, shelf 2 of cabinet 1 has bundle 6, the one that PayShelf pays
    // for shelf 7.
    const RewardModels *bundle = BundleAt(index + ShelvesPerCabinet() * Cabinet());
    return bundle ? *bundle : RewardModels();
}
int32_t ZivozirJarPombleModel::Cabinet() const {
    // Leaves out full jars that are still in their open places. With 12 jars per cabinet, the
    // twelfth gives (12 - 1) / 12 = 0 until it is replaced, and then 12 / 12 = 1.
    return PerWhole(JarsCompleted() - NewJarsComplete(), JarsPerCabinet());
}

// Counted from 1: with 3 jars per shelf, 7 full jars give 7 / 3 + 1 = 3, the shelf being filled.
int32_t ZivozirJarPombleModel::CurrentTier() const { return PerWhole(JarsCompleted(), JarsPerShelf()) + 1; }

// --- Progress of the level ---

int32_t ZivozirJarPombleModel::CurrentJarProgress(int32_t i) const {
    // Asks what the level has collected, not what the jar took in, so a full jar can have progress
    // too. A jar without a variant accepts any.
    const Jar jar = ActiveJar(i);
    const ServiceRef<MatchGame::IBoardStatsCollector> collected;
    if (!jar || !collected)
        return 0;
    return collected->GetBlocksCollectedByName(
        jar->ObjectType(), jar->Variant().empty() ? MatchGame::IBoardStatsCollector::AnyVariant : jar->Variant());
}

bool ZivozirJarPombleModel::HasProgressed() const { return JarProgressCount() > 0; }

bool ZivozirJarPombleModel::HasJarProgressed(int32_t i) const {
    // While a tester's index is set, it alone decides, and the level's pieces are ignored.
    return debugFakeProgress != -1 ? i == debugFakeProgress : CurrentJarProgress(i) > 0;
}

int32_t ZivozirJarPombleModel::JarProgressCount() const {
    int32_t progressed = 0;
    for (int32_t i = 0; i < ActiveJarsCount(); ++i)
        progressed += CurrentJarProgress(i) > 0;
    return progressed;
}

int32_t ZivozirJarPombleModel::NextProgressJarIndex(bool forceAll) {
    // forceAll matters only when a new round begins. With progress in jars 0 and 2, the calls
    // return 2, 0, 2 and so on. As 0 may also mean that there is none, use HasProgressed to tell.
    if (progressJarIndexQueue.empty()) {
        for (int32_t i = 0; i < ActiveJarsCount(); ++i)
            if (forceAll || CurrentJarProgress(i) > 0)
                progressJarIndexQueue.push_back(i);
    }
    if (progressJarIndexQueue.empty())
        return 0;
    const int32_t last = progressJarIndexQueue.back();
    progressJarIndexQueue.pop_back();
    return last;
}

std::vector<MatchGame::QuestGoal> ZivozirJarPombleModel::CollectionGoals() const {
    std::vector<MatchGame::QuestGoal> goals;
    // During the invitation the jars are loaded already, but nothing can fill them yet.
    if (!CanShowComponents() || CurrentState() == ModelState::OPTIN)
        return goals;
    for (const Jar &jar : activeJars)
        if (jar)
            goals.emplace_back(Id(), jar->ObjectType(), jar->Variant());
    return goals;
}

void ZivozirJarPombleModel::DebugFakeProgress(int32_t i) {
    debugFakeProgress = i;
    const Jar jar = ActiveJar(i);
    // A full jar must not reach CollectAndReward again. A jar that this piece fills counts like
    // any other and may pay a shelf.
    if (!jar || jar->IsComplete())
        return;
    ++jar->collected;
    CollectAndReward(jar);
    Save();
}

// --- Saving and tracking ---

void ZivozirJarPombleModel::Save() {
    // Both lists are stored before ApplyChanges, so that the open and the collected jars match.
    SaveActiveJars();
    SaveCollectedJars();
    ServiceRef<User>()->ApplyChanges();
}

void ZivozirJarPombleModel::SaveActiveJars() { SetStateData("activeJarsInfo", JarListToInfo(activeJars)); }

void ZivozirJarPombleModel::SaveCollectedJars() {
    // Keeps the order in which the jars were filled, as JarShelfView derives their places from it.
    const List indexes;
    for (const Jar &jar : collectedJars)
        indexes.Add(jar->index);
    SetStateData("collectedJarsList", indexes);
}

// Empty places are left out, so the jars behind them move up when they are loaded. PopulateJars
// reads back only the index and the pieces.
List ZivozirJarPombleModel::JarListToInfo(const Jars &jars) {
    const List infos;
    for (const Jar &jar : jars) {
        if (!jar)
            continue;
        const Dictionary info;
        info.Set("objectType", jar->ObjectType());
        info.Set("variant", jar->Variant());
        info.Set("index", jar->index);
        info.Set("collected", jar->collected);
        infos.Add(info);
    }
    return infos;
}

// Without a tracking component nothing is reported. The first flag marks a new record, the second
// the end of the run.
void ZivozirJarPombleModel::TrackHighScore() {
    if (const auto tracking = GetComponent<ZivozirJarPombleTracking>())
        tracking->TrackProgress(*this, true, false);
}
void ZivozirJarPombleModel::TrackResults() {
    if (const auto tracking = GetComponent<ZivozirJarPombleTracking>())
        tracking->TrackProgress(*this, false, true);
}

void ZivozirJarPombleModel::ShelfRewardContext::Describe(TypeDescription<ShelfRewardContext> type) {
    type.Interface<IRewardSource>();
}
void ZivozirJarPombleModel::Describe(TypeDescription<ZivozirJarPombleModel> type) { type.Base<BaseAchievementModel>(); }
DESCRIBED_TYPE(ZivozirJarPombleModel::ShelfRewardContext, "Tarrowby.ZivozirJarPombleModel.ShelfRewardContext")
DESCRIBED_TYPE(ZivozirJarPombleModel, "Tarrowby.ZivozirJarPombleModel")

}
