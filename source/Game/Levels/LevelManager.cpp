/*
 * Runs one level at a time, from loading to its end. Load makes the board, CompleteLoad adds
 * powers, view and listeners, and Unload takes all of it down again. The end of a turn leads to
 * CheckForEnd, which sends a win or loss on to the animator of the game's flow. A prototype level
 * may take the place of the usual board, so many methods ask for it first. Steps that wait for a
 * later frame carry a load token, and those of a level that has been left do nothing.
 */
#include "Game/Levels/LevelManager.h"

#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Configuration/MiniGameConfig.h"
#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Events/MeasurementEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/Badges/ProgressBadges.h"
#include "Game/Levels/LevelView.h"
#include "Game/Levels/PostWinBoardMechanics.h"
#include "Game/Levels/PrototypeLevelDataPayload.h"
#include "Game/Levels/SeenProgress.h"
#include "Game/Levels/Sources/INewEngineController.h"
#include "Game/Levels/Sources/WorldLevels.h"
#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"
#include "Game/Powers/IPowerManagerService.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Validators/ValidatorRules.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/GoalViews.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Scene/Instantiate.h"

#include <chrono>

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;
using Flow = GameControllerState;

static Animator &FlowAnimator() { return Norvex::ServiceRef<IGameController>()->StateAnimator(); }

// Null without the service as well as without a manager, so callers need only one check.
static BoardPowers::IPowerManager *Powers() {
    const Norvex::ServiceRef<IPowerManagerService> powers;
    return powers ? powers->Manager() : nullptr;
}

static std::shared_ptr<BoardPowers::IPowersBoardCommunicator>
CreateCommunicator(IBoardController &board, const BoardPowers::IPowerManager &powers) {
    auto communicator = std::make_shared<BoardPowers::LivePowersBoardCommunicator>(board);
    communicator->customModules.Set(powers.CustomModules());
    return communicator;
}

LevelManager::LevelManager(const Config &config, InputControllerService &input, User &user, ILevelDataPayload &payload)
    : levelViewPrototype(config.levelViewPrototype), postWinBoardMechanics(config.postWinBoardMechanics),
      eventProgressBadgeManager(config.eventProgressBadgeManager), inputController(input.InputController()),
      payload(payload), levelProgression(*user.GetComponent<ILevelProgressionManager>()), chooser(user, payload),
      levelRoot(SceneObject::New("LevelRoot")) {
    // One root serves all levels and is only switched on and off between them. As no scene change
    // removes it, the destructor has to.
    levelRoot->SurviveSceneLoads();
    postWinBoardMechanics->Initialize(*this);
    Services::Event()->AddEventHandler<ExitingLevel>(this, &LevelManager::OnExitingLevel);
}

LevelManager::~LevelManager() {
    EndLife();
    // The board goes before the root, because its view is mounted in the level view below that
    // root.
    boardController.reset();
    if (levelRoot)
        Destroy(levelRoot.Get());
}

const AbstractLevelDefinition *LevelManager::UpcomingLevel() const {
    const WorldLevels *levels = WorldLevels::Current();
    return levels && levels->HasLoadedLevelDefinition() ? levels->GetLevelDefinition(levelProgression.UnlockedLevel())
                                                        : nullptr;
}

// --- Loading and unloading ---

void LevelManager::LoadLevel(const Action &onComplete) {
    // Added here and not in ListenToEvents, so that a restart is heard while the level is still
    // loading. OnRestartLevel calls Load directly, which keeps this handler from being added a
    // second time.
    Services::Event()->AddEventHandler<RestartLevel>(this, &LevelManager::OnRestartLevel);
    levelRoot->SetActive(true);
    Load(onComplete);
}

// Sets the counters back before anything of the new level exists, then makes the board and leaves
// the rest to CompleteLoad, which runs in a later callback. Both the first load and a restart come
// through here.
void LevelManager::Load(const Action &onComplete) {
    GameStatsEvent stats;
    stats.Position = "map";
    Services::Event()->Dispatch(stats);
    NumNoMoveShuffle = 0;
    currentStarCount = 0;
    isWinAnnounced = false;
    inputController.OnLoadLevel();

    // Keeps the old picture on the screen for three frames. The level is made in steps meanwhile, so that no frame
    // takes too long.
    Painter::Current().KeepPicture(3);
    prototypeLevel = CreatePrototypeLevel();
    CreateBoard();
    // Unload and each new load raise levelLoadToken. A callback from an earlier load then holds an
    // old number and returns, instead of completing a board that is gone or belongs to another
    // level.
    const Action complete(this, [this, onComplete, token = ++levelLoadToken] {
        if (token != levelLoadToken)
            return;
        // If the prototype couldn't make its board from the Match3BoardState, the level is played on a usual board.
        if (prototypeLevel && !prototypeLevel->HasBoard()) {
            // The first board was made while prototypeLevel was set, and CreateBoard passes that
            // on to the board. So the prototype must be gone before the second call, or the new
            // board would again expect another engine.
            dynamic_cast<PrototypeLevelDataPayload &>(payload).ForgetMatch3BoardState();
            prototypeLevel.reset();
            boardController.reset();
            CreateBoard();
        }
        CompleteLoad(onComplete);
    });
    // A prototype calls back when its own board is done. A usual board already exists at this
    // point, and its completion only moves to the next frame.
    if (prototypeLevel)
        prototypeLevel->Play(
            *dynamic_cast<PrototypeLevelDataPayload &>(payload).GetMatch3BoardState<PuzzleGame::BoardState>(),
            {this, [this, complete] {
                 Painter::Current().KeepPicture(2);
                 OrBackToMap(complete);
             }});
    else
        OnNextFrameOfLoad(complete);
}

// Runs load. After an error, leads back to the map, as nobody waits for the result.
void LevelManager::OrBackToMap(const Action &load) {
    try {
        load();
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<LevelManager>();
        Services::Event()->Dispatch<ExitFirstSeesionFTUE>();
        FlowAnimator().SetTrigger(Flow::NEGATIVE);
    }
}

// Null means that the level is played on a usual board: the payload is of another kind or has no
// board state, prototypes are not enabled, or no engine gives a level.
std::unique_ptr<IPrototypeLevel> LevelManager::CreatePrototypeLevel() const {
    auto *prototypePayload = dynamic_cast<PrototypeLevelDataPayload *>(&payload);
    if (!prototypePayload || !prototypePayload->HasMatch3BoardState())
        return nullptr;
    const auto *prototypes = FindConfig<MiniGameConfig>();
    const Norvex::ServiceRef<INewEngineController> engine;
    auto level = prototypes && prototypes->Enabled && engine ? engine->CreateLevel() : nullptr;
    if (!level)
        prototypePayload->ForgetMatch3BoardState();
    return level;
}

void LevelManager::CreateBoard() {
    // A value of 0 means that no seed is chosen yet. When CreateBoard runs a second time after a
    // failed prototype, it finds the seed of the first run and keeps it.
    if (currentLevelSeed.Value == 0)
        currentLevelSeed.Value = Norvex::Randomizer::RandomSeed();
    Norvex::RandomizerRegistry::Get<ILevelManager>().SetSeed(currentLevelSeed.Value);

    BoardInit init;
    init.tuningData = Norvex::ServiceRef<ILevelTuningManager>()->Apply(payload.CurrentLevel());
    // The board gets its own copy of the goal set. GoalStartingAmount still reads the payload's
    // set during play, so counting down must not touch that one.
    if (const auto goals = payload.GetBlockGoalSet())
        init.blockGoalSet = std::make_shared<BlockGoalSet>(*goals);
    init.levelManagerWillCreateNewEngine = prototypeLevel != nullptr;
    boardController = payload.GetLevelDefinition()->CreateBoardController(currentLevelSeed.Value, init);
    // The counter reads and writes the moves of the board itself. The functions look up
    // boardController at each call, so they need a board to be there.
    gameMoves.Bind({this, [this] { return boardController->GetCurrentMoveCount(); }},
                   {this, [this](int32_t moves) { boardController->SetCurrentMoveCount(moves); }});
}

// The levels of the Biscane walk start with one move less for each time that the player has completed the walk, up to
// three.
static int32_t MovesForfeitedOnWalk() {
    const Norvex::ServiceRef<Norvex::IQuestModelManager> quests;
    if (CurrentWorld::Type() != WorldType::BISCANE_WALK || !quests)
        return 0;
    const auto *walk = dynamic_cast<const ILevelPoolQuestModel *>(quests->GetFirst<IBiscaneWalkQuestModel>());
    // With five completions the result is 3, so a level of 20 moves starts with 17. Without such a
    // quest nothing is taken off.
    return walk ? std::min(walk->CompletionCount(), 3) : 0;
}

// Turns a finished board into a level that can be played. Powers are activated before the view is
// mounted, and the flow's flags are set back before the listeners are added, so that no event of
// this level meets the flags of the last one.
void LevelManager::CompleteLoad(const Action &onComplete) {
    Simulator &simulator = Board().GetSimulator();
    LevelSimulator::ApplyPropertyOverrides(simulator);
    Board().Part<TileSetController>().Sync();
    ActivatePowers();
    ShowBoard();
    blockScoreController.emplace(Board());
    // Must follow CreateBoard, since the counter works on the board's own moves. The listeners are
    // told afterwards and so get the reduced number.
    gameMoves.SetValue(gameMoves.GetValue() - MovesForfeitedOnWalk());
    gameMoves.NotifyListeners();
    gameScore.NotifyListeners();

    BlockGoalSet *goals = simulator.GetBlockGoalSet();
    gameStartGoalCount = goals ? goals->TotalGoalCount() : 0;
    // From here on Unload treats the level as loaded: it asks levelStateManager whether there are
    // handlers and powers to take back.
    levelStateManager.OnLevelLoaded(goals);
    PrepareFlow();
    ListenToBoard();
    ListenToEvents(true);
    // Marks all progress so far as seen, so that only that of this level is shown later.
    RefreshLastProgress();
    PlayLevelMusic();
    if (const Norvex::ServiceRef<IVideoAdService> ads; ads)
        ads->SetPlacement(WendalVideoAdsPlacements::OOM, true);
    levelProgression.MarkLevelAttempted(payload.CurrentLevel());
    if (prototypeLevel)
        prototypeLevel->Attach(*levelView);

    // Spreads the end of loading over two frames: onComplete runs in the first, and
    // LevelLoadComplete follows in the second. Its handlers can therefore count on onComplete
    // being done. If the level is left in between, the event is not sent.
    OnNextFrameOfLoad([this, onComplete] {
        onComplete();
        OnNextFrameOfLoad([this] {
            LevelLoadComplete loaded;
            loaded.levelId = payload.CurrentLevel();
            loaded.difficultyIndicator = payload.DifficultyIndicator();
            loaded.newEngine = prototypeLevel != nullptr;
            Services::Event()->Dispatch(loaded);
        });
    });
}

// Runs the step, unless the level has been left or restarted.
void LevelManager::OnNextFrameOfLoad(const std::function<void()> &step) {
    // The token is taken when the step is scheduled and compared when it runs. The step also goes
    // through OrBackToMap, because an exception in a later frame can't reach the caller that asked
    // for the load.
    Services::Async()->OnNextFrame(Action(this, [this, step, token = levelLoadToken] {
        if (token == levelLoadToken)
            OrBackToMap({this, step});
    }));
}

void LevelManager::ActivatePowers() {
    static constexpr std::string_view GAMESCENE_PETS = "GameScene_Pets";
    // A steady clock isn't moved by changes to the system time, so the difference can't become
    // negative.
    const auto start = std::chrono::steady_clock::now();
    if (BoardPowers::IPowerManager *powers = Powers(); powers && prototypeLevel)
        prototypeLevel->ActivatePowers(*powers);
    else if (powers)
        powers->ActivateUsablePowers(CreateCommunicator(*boardController, *powers));
    TimeSpanEvent taken;
    taken.ItemID = GAMESCENE_PETS;
    // Gives whole milliseconds and drops the rest: 16.9 ms are sent as 16. The event is sent even
    // if there are no powers.
    taken.TimeSpan = (std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(1);
    Services::Event()->Dispatch(taken);
}

void LevelManager::ShowBoard() {
    // Each load gets a new instance below levelRoot, which DiscardBoard disposes of. The board has
    // to be mounted in it before the board is finalized.
    levelView = Instantiate(levelViewPrototype, levelRoot->GetTransform());
    Board().MountBoardView(*levelView->BoardParent());
    levelView->StartFitCameraToBounds();
    Board().FinalizeBoard(true);
    // For a prototype, this board skips resolving and gets no goal views. CompleteLoad attaches
    // the prototype to the level view later.
    if (prototypeLevel)
        Board().forceSkipResolve = true;
    else
        Board().InitializeBlockGoalViews();
}

void LevelManager::PrepareFlow() {
    // The animator belongs to the game controller and outlives the level. A trigger stays set
    // until a transition uses it, so one left over from the last level could end this one at once.
    Animator &flow = FlowAnimator();
    flow.SetBool(Flow::HAS_LEGAL_MOVE, true);
    flow.SetBool(Flow::PAUSED, false);
    flow.SetBool(Flow::ACHIEVEMENTS_TO_SHOW, false);
    for (const std::string_view end : {Flow::WIN_LEVEL, Flow::QUICK_WIN_LEVEL, Flow::LOSE_LEVEL, Flow::QUIT_LEVEL})
        flow.ResetTrigger(end);
}

// Subscribes to the commands of the current board, so this must be repeated for every board. The
// handlers of ListenToEvents are kept apart, as they sit on the event service.
void LevelManager::ListenToBoard() {
    Executor &commands = Board().Commands();
    commands.Subscribe<IncrementMove>(Delegate(this, &LevelManager::OnMove));
    commands.Subscribe<GenericAlert>(Delegate(this, &LevelManager::OnAlert));
    commands.Subscribe<ResolveEnd>(Delegate(this, &LevelManager::OnResolveEnd));
}

// With true it adds the handlers that a level needs while it is loaded, with false it removes them
// all together. A handler added here needs no line of its own in Unload.
void LevelManager::ListenToEvents(bool listens) {
    if (!listens)
        return handlers.Remove();
    handlers.Add<MatchGame::EnterPlayGameBehaviour>(this, &LevelManager::OnEnterPlay);
    handlers.Add<ReEnterGame>(this, &LevelManager::OnReEnterGame);
    handlers.Add<DesperateBuyKeepPlaying>(this, &LevelManager::OnDesperateBuyKeepPlaying);
    handlers.Add<IncrementScoreEvent>(this, &LevelManager::OnIncrementScore);
    handlers.Add<IncrementScoreUIEvent>(this, &LevelManager::OnIncrementScoreUI);
    handlers.Add<ForceScoreEvent>(this, &LevelManager::OnForceScore);
    handlers.Add<StarCountChanged>(this, &LevelManager::OnStarCountChanged);
    handlers.Add<WinLevel>(this, &LevelManager::OnWinLevel);
    handlers.Add<WinLevelWithStars>(this, &LevelManager::OnWinLevelWithStars);
    handlers.Add<MatchGame::QuickWinLevel>(this, &LevelManager::OnQuickWinLevel);
    handlers.Add<LoseLevelFlow>(this, &LevelManager::OnLoseLevelFlow);
    handlers.Add<PostWinLevelFlow>(this, &LevelManager::OnPostWinLevelFlow);
    handlers.Add<MatchGame::LevelPostWinEvent>(this, &LevelManager::OnLevelPostWin);
    handlers.Add<MatchGame::LevelLoseEvent>(this, &LevelManager::OnLevelLose);
}

// Can be called at any stage of a load and takes down only what is there. A level that was
// completed has handlers and powers to give back, while one still loading may have no more than a
// board or a prototype.
void LevelManager::Unload() {
    if (levelStateManager.IsLevelLoaded()) {
        LevelUnloadComplete unloaded;
        unloaded.levelId = payload.CurrentLevel();
        // Sent while board, score and moves still exist, so that handlers can read them.
        Services::Event()->Dispatch(unloaded);
        ListenToEvents(false);
        levelStateManager.OnLevelUnloaded();
        if (BoardPowers::IPowerManager *powers = Powers())
            powers->DeactivateActivePowers();
    }
    // A level that is still loading may have a board, too.
    if (boardController)
        DiscardBoard();
    prototypeLevel.reset();
    // Makes the steps that still wait for a frame out of date, also if no new load follows.
    ++levelLoadToken;
}

void LevelManager::DiscardBoard() {
    currentLevelSeed = {};
    gameScore.Reset();
    // The counter is bound to the board, so it is reset while there still is one.
    gameMoves.Reset();
    inputController.OnUnloadLevel();
    blockScoreController.reset();
    boardController.reset();
    if (!levelView)
        return;
    // The view ends with the frame; until then its camera must not be taken for that of the next level.
    levelView->Host()->SetActive(false);
    // Empties the member first, so that nothing called during Dispose can find the old view.
    std::exchange(levelView, nullptr)->Dispose();
}

void LevelManager::OnRestartLevel() {
    Painter::Current().KeepPicture(4);
    Unload();
    // Scheduled after Unload, as Unload raises the token and would otherwise cancel this step,
    // too.
    OnNextFrameOfLoad([this] { Load({}); });
}

// Ends the level for good, unlike a restart: the restart handler goes first, so that none can
// begin during the unloading. The root stays for the next LoadLevel, which switches it on again.
void LevelManager::OnExitingLevel() {
    Services::Event()->RemoveEventHandler<RestartLevel>(this, &LevelManager::OnRestartLevel);
    LoadingEvent loading;
    loading.LoadingEventName = "GameScene";
    Services::Event()->Dispatch(loading);
    Unload();
    levelRoot->SetActive(false);
    // Both configurations are applied only when the level has been unloaded, not while its board
    // is still in use.
    Services::Config()->Get<LevelMappingConfig>()->Apply();
    Services::Config()->Get<LevelDeltasConfig>()->Apply();
}

void LevelManager::OnReEnterGame(ReEnterGame &event) {
    static constexpr std::string_view context = "LevelManager.OnReEnterGame()";
    static constexpr std::string_view endContext = "LevelManager.OnReEnterGame().onComplete()";
    // The input is true just for the time of this resolve and is taken back in the callback below.
    Board().GetSimulator().InjectInput<ReEnterGameInput>(context, true);
    // Copies the event's callback, since the event is only a reference and the resolve may end
    // after it is gone. CheckState comes last, so that it sees what the callback has changed.
    Board().Resolve(context, IBoardController::ResolveCallback(this, [this, callback = event.Callback](bool) {
                        Board().GetSimulator().InjectInput<ReEnterGameInput>(endContext, false);
                        callback();
                        levelStateManager.CheckState();
                    }));
}

void LevelManager::OnPostWinLevelFlow(PostWinLevelFlow &event) {
    // With a prototype the played board is not the one of boardController, so the mechanics must
    // be lent the right one before they run.
    if (prototypeLevel)
        prototypeLevel->LendBoardTo(*postWinBoardMechanics);
    postWinBoardMechanics->Execute(event.Callback);
}

void LevelManager::PlayLevelMusic() const {
    if (Norvex::MusicDefinition *music = payload.GetLevelDefinition()->musicDefinition.Get())
        Services::Sound()->PlayMusic(music);
}

// --- Moves, score and stars ---

void LevelManager::OnMove(IncrementMove &) { gameMoves.ConsumeMove(); }

// Fixes the score for the rest of the level. With both increment handlers removed, points that
// come in later change neither the score nor the number shown. The next load adds the handlers
// again.
void LevelManager::OnForceScore(ForceScoreEvent &event) {
    gameScore.SetValue(event.Value);
    gameScore.SetUIValue(event.Value);
    Services::Event()->RemoveEventHandler<IncrementScoreEvent>(this, &LevelManager::OnIncrementScore);
    Services::Event()->RemoveEventHandler<IncrementScoreUIEvent>(this, &LevelManager::OnIncrementScoreUI);
}

// Gives new stars to the quest goal "StarCount", by which live events collect them.
void LevelManager::OnStarCountChanged(StarCountChanged &event) {
    // Stores the new count in any case, and a repeated one ends here, so that the same stars
    // aren't collected twice.
    if (event.NewValue == std::exchange(currentStarCount, event.NewValue))
        return;
    const QuestGoalSet *quests = Board().GetSimulator().GetQuestGoalSet();
    if (!quests)
        return;
    const auto goal = std::ranges::find_if(quests->Goals(), [](const QuestGoal &candidate) {
        return candidate.ObjectType() == "QuestGoal" && candidate.VariantType() == "StarCount";
    });
    if (goal == quests->Goals().end())
        return;

    // Tells whether a view took at least one star. It stays false if no set shows the goal or if
    // the count went down.
    bool isCollected = false;
    for (const Ref<BlockGoalViewSet> &set : Board().questGoalViewSets) {
        const std::vector<GoalView *> views = set->GoalViews();
        const auto view = std::ranges::find(views, goal->Id(), &GoalView::Id);
        // Going from 1 to 3 stars consumes one each for star 1 and star 2, counted from 0,
        // starting at the positions of Transforms 1 and 2. The list therefore needs an entry for
        // every star up to the new count; at() throws if one is missing.
        for (int32_t star = event.OldValue; view != views.end() && star < event.NewValue; ++star) {
            set->Consume(static_cast<int32_t>(view - views.begin()), event.Doober.Get(),
                         event.Transforms.at(star)->Position(), 1, false, false);
            isCollected = true;
        }
    }
    if (!isCollected)
        return;
    // Sent once with the whole difference, 2 for a step from 1 to 3, however many view sets have
    // shown it.
    InLevelCollection collected;
    collected.Count = event.NewValue - event.OldValue;
    Services::Event()->Dispatch(collected);
}

void LevelManager::OnAlert(GenericAlert &command) {
    // Alerts from other commands are ignored, so NumNoMoveShuffle counts only alerts that a
    // shuffle has sent.
    if (!dynamic_cast<const MatchGame::Shuffle *>(command.dispatchedBy))
        return;
    ++NumNoMoveShuffle;
    Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(WendalCanvasEffectType::NO_MATCHES);
}

// --- The board ---

bool LevelManager::HasTileAt(const Vector2Int &cell) const {
    // The prototype answers for its own board. Otherwise, without a board, no cell has a tile.
    if (prototypeLevel)
        return prototypeLevel->HasTileAt(cell);
    const TileModel *tile = boardController ? Board().Board().TryGetTileModel(cell) : nullptr;
    return tile && !tile->isEmpty;
}

int32_t LevelManager::CountBlocks(std::string_view kind) const {
    if (prototypeLevel)
        return prototypeLevel->CountBlocks(kind);
    return boardController ? Board().Board().CountBlocksWithName(NameId(kind)) : 0;
}

// --- The end of the level ---

void LevelManager::OnResolveEnd(ResolveEnd &) {
    const Norvex::ServiceRef<IGameController> flow;
    // In other states, such as during a question to the player, the end isn't checked here.
    // OnEnterPlay makes up for it when play goes on.
    if (flow->IsInState(Flow::PLAY_GAME_STATE) || flow->IsInState(Flow::SHOW_GAME_TUTORIALS_STATE))
        CheckForEnd();
}

// Checks for the end of the level, as the last turn may have ended while the player was asked something. A prototype
// announces its end by itself.
void LevelManager::OnEnterPlay(EnterPlayGameBehaviour &) {
    // A count above 0 means that a turn is still being resolved. Its ResolveEnd will then lead to
    // the check.
    if (!prototypeLevel && Board().ResolveCount() == 0 && levelStateManager.CheckState() != LevelState::PLAYING)
        CheckForEnd();
}

// Decides after a turn whether the level ends. OnMoveComplete gets true for a winning turn and
// false for one after which play goes on; a lost one is not reported to it. Once a win is
// announced, further turns have no say.
void LevelManager::CheckForEnd() {
    if (isWinAnnounced)
        return;
    switch (levelStateManager.CheckState()) {
    case LevelState::LOST:
        return Lose();
    case LevelState::WON:
        if (!OnMoveComplete(true))
            return Win();
        // A listener holds the win back because it wants to play a further turn. If none has begun by the next frame,
        // the level is won all the same.
        Services::Async()->OnNextFrame(Delegate(this, &LevelManager::EndHeldWin));
        return;
    default:
        OnMoveComplete(false);
    }
}

// Asks again each frame while the board is resolving. The extra turn can itself end in a win
// through CheckForEnd or change the state, so both are looked at anew before anything else.
void LevelManager::EndHeldWin() {
    if (isWinAnnounced || levelStateManager.State != LevelState::WON)
        return;
    if (Board().ResolveCount() > 0)
        Services::Async()->OnNextFrame(Delegate(this, &LevelManager::EndHeldWin));
    else
        Win();
}

void LevelManager::Win() {
    // Several paths lead to a win: a turn, the held win and the two events below. The first one
    // sets the flag, and the others return, so that the bonus and the pre-win event come only once
    // per load.
    if (std::exchange(isWinAnnounced, true))
        return;
    Simulator &simulator = Board().GetSimulator();
    // Each move left is worth ScorePerMove points, so 4 moves add four times that. The points are
    // added before EndWon, whose event carries the score.
    simulator.IncrementScore(gameMoves.GetValue() * LevelSimulator::ScorePerMove, simulator.CountingQueue());
    blockScoreController->CountRest();
    EndWon(Flow::WIN_LEVEL);
}

// Wins the level at once. The moves that are left are not played on the board: their points are only sent as events.
void LevelManager::OnQuickWinLevel(QuickWinLevel &) {
    if (std::exchange(isWinAnnounced, true))
        return;
    IncrementScoreEvent bonus;
    IncrementScoreUIEvent shownBonus;
    // The counted and the shown score grow by the same amount. Both events go out before EndWon
    // reads the score.
    shownBonus.Value = bonus.Value = gameMoves.GetValue() * LevelSimulator::ScorePerMove;
    Services::Event()->Dispatch(bonus);
    Services::Event()->Dispatch(shownBonus);
    EndWon(Flow::QUICK_WIN_LEVEL);
}

void LevelManager::OnWinLevelWithStars(WinLevelWithStars &event) {
    if (std::exchange(isWinAnnounced, true))
        return;
    ForceScoreEvent score;
    // Turns the stars into a score, because the pre-win event works its stars out from the score.
    // OnForceScore then sets it and stops further increments.
    score.Value = payload.GetLevelDefinition()->modelPrototype.GetScoreWithStars(event.Stars);
    Services::Event()->Dispatch(score);
    EndWon(Flow::WIN_LEVEL);
}

// Common end of all wins. The state is set directly, as a quick win may come while goals are still
// open. The event precedes the trigger, so its handlers are called before the flow is told to move
// on.
void LevelManager::EndWon(std::string_view trigger) {
    levelStateManager.State = LevelState::WON;
    DispatchPreWinEvent();
    FlowAnimator().SetTrigger(trigger);
}

// Sent before the player's progress changes.
void LevelManager::DispatchPreWinEvent() const {
    // An island may have opened since the map was seen.
    if (auto *const game = Services::Config()->Get<GameConfig>())
        game->RefreshUnlockedEpisodes();
    LevelPreWinEvent event;
    event.levelNumber = payload.CurrentLevel();
    event.levelDifficulty = payload.DifficultyIndicator();
    event.currentScore = gameScore.GetValue();
    // A won level counts at least one star, even if its score is too low for the first.
    event.stars = std::max(1, payload.GetLevelDefinition()->modelPrototype.GetStarsWithScore(event.currentScore));
    event.attempts = levelProgression.Levels()[event.levelNumber].Attempts();
    event.isLevelingUp = levelProgression.UnlockedLevel() == event.levelNumber;
    // The last level has no successor: with a maximum of 100, winning 100 gives 100 again, not
    // 101.
    const int32_t next = std::min(event.levelNumber + 1, levelProgression.MaxLevel());
    event.isUnlockingIsland = levelProgression.UnlockedEpisode() < levelProgression.GetEpisodeFromLevel(next);
    // Winning the last level completes its island although no further one opens, hence the second
    // condition.
    event.isCompletingIsland = event.isUnlockingIsland || event.levelNumber >= levelProgression.MaxLevel();
    Services::Event()->Dispatch(event);
}

void LevelManager::Lose() {
    levelStateManager.State = LevelState::LOST;
    // Set before the trigger, so that the flow already has the right value when it reacts to the
    // loss.
    FlowAnimator().SetBool(Flow::HAS_LEGAL_MOVE, !Board().HasNoLegalMoves());
    FlowAnimator().SetTrigger(Flow::LOSE_LEVEL);
}

bool LevelManager::hasAchievementSliderToShow() const {
    if (eventProgressBadgeManager.IsEmpty())
        return false;
    // Loads this asset without waiting, as the level's screen has already loaded it.
    const auto badges = Services::Asset()->LoadSync<EventProgressBadgeManager>(eventProgressBadgeManager);
    return badges && badges->HasBadgesToShow(ProgressBadgeContext::ACHIEVEMENTS);
}

void LevelManager::OnLevelPostWin(LevelPostWinEvent &) {
    // Asks for the badges after the win; PrepareFlow had cleared the flag for this level.
    FlowAnimator().SetBool(Flow::ACHIEVEMENTS_TO_SHOW, hasAchievementSliderToShow());
}

void LevelManager::OnLevelLose(LevelLoseEvent &) { FlowAnimator().SetBool(Flow::ACHIEVEMENTS_TO_SHOW, false); }

// --- Goals ---

static const BlockGoal *GoalAt(const BlockGoalSet *goals, int32_t index) {
    // Null stands for a missing set as well as for an index outside it. The amounts below then
    // become 0 and the ratio empty.
    return goals && IsInside(index, static_cast<int>(goals->Goals().size())) ? &goals->Goals()[index] : nullptr;
}

static const CustomGoalProgress *CustomProgressOf(const BlockGoal &goal) {
    return goal.blockDetector ? goal.blockDetector->customProgress.Get() : nullptr;
}

static const Mechanic *MeasuringMechanicOf(const BlockGoal &goal, const Simulator *simulator) {
    return simulator && goal.blockDetector ? simulator->Mechanics().Find(IdOf(goal.blockDetector->mechanicProgress))
                                           : nullptr;
}

// A given simulator takes precedence over that of the current board. The result is null if there
// is neither.
const Simulator *LevelManager::SimulatorOr(const Simulator *given) const {
    return given || !boardController ? given : &Board().GetSimulator();
}

// Finds out how much a goal asked for at the start. A custom progress comes first, then the
// mechanic that measures the goal, and the plain count of the payload's goal if there is neither.
// GoalCurrentAmount uses the same order, so that both numbers are of the same kind.
int32_t LevelManager::GoalStartingAmount(int32_t index, const Simulator *simulator,
                                         const AbstractLevelDefinition *level) const {
    const auto committed = payload.GetBlockGoalSet();
    const BlockGoal *goal = GoalAt(committed.get(), index);
    if (!goal)
        return 0;
    if (!level)
        level = payload.GetLevelDefinition();
    // Measures a new board model made from the level's own state, not the board in play. The
    // result therefore stays the same however far the player has come.
    if (const CustomGoalProgress *progress = CustomProgressOf(*goal); progress && level)
        return progress->Progress(*level->ActiveBoardState()->CreateBoardModel(0, nullptr, true));
    const Mechanic *mechanic = MeasuringMechanicOf(*goal, SimulatorOr(simulator));
    return mechanic ? mechanic->TotalProgressIndex() : goal->count;
}

// Tells how much of a goal is still to be done. Without given goals it takes those of the
// simulator, whose counts belong to the board in play and not to the payload.
int32_t LevelManager::GoalCurrentAmount(int32_t index, const BlockGoalSet *goals, const Simulator *simulator) const {
    simulator = SimulatorOr(simulator);
    const BlockGoal *goal = GoalAt(goals || !simulator ? goals : simulator->GetBlockGoalSet(), index);
    if (!goal)
        return 0;
    if (const CustomGoalProgress *progress = CustomProgressOf(*goal); progress && simulator)
        return progress->Progress(simulator->Board());
    const Mechanic *mechanic = MeasuringMechanicOf(*goal, simulator);
    // A mechanic counts upwards, while this returns the rest: a total of 12 with a current index
    // of 5 leaves 7.
    return mechanic ? mechanic->TotalProgressIndex() - mechanic->CurrentProgressIndex() : goal->count;
}

// Gives the finished part in percent, not as a fraction of 1. Starting with 20 and having 5 left
// gives 100 * 15 / 20 = 75.
std::optional<float> LevelManager::GoalRatio(int32_t index, const BlockGoalSet *goals, const Simulator *simulator,
                                             const AbstractLevelDefinition *level) const {
    const int32_t start = GoalStartingAmount(index, simulator, level);
    // Avoids a division by zero, and also covers an index without a goal. The empty result keeps
    // such a goal apart from one with 0 percent done.
    if (start == 0)
        return {};
    return 100.0f * static_cast<float>(start - GoalCurrentAmount(index, goals, simulator)) / static_cast<float>(start);
}

// --- Descriptions ---

void LevelManager::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::levelViewPrototype, &Config::postWinBoardMechanics, &Config::eventProgressBadgeManager>();
}
void LevelManager::Describe(TypeDescription<LevelManager> type) {
    type.Interface<ILevelManager>()
        .Constructor<const Config &, InputControllerService &, User &, ILevelDataPayload &>()
        .Mark(Norvex::ServiceConfigurationAttribute::Of<Config>());
}
void LevelManagerInstaller::SetConfigurationObject() {
    // Hands over a copy, so that the service's configuration doesn't depend on how long the
    // installer lives.
    Services().SetServiceConfigurationObject<ILevelManager>(std::make_shared<LevelManager::Config>(config));
}
void LevelManagerInstaller::Describe(TypeDescription<LevelManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<ILevelManager, LevelManager>>().Fields<&LevelManagerInstaller::config>();
}
DESCRIBED_TYPE(LevelManager, "Tarrowby.LevelManager")
DESCRIBED_TYPE(LevelManagerInstaller, "Tarrowby.LevelManagerInstaller")

}
