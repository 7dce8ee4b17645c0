#include "Game/Levels/LevelManager.h"

#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/PostWinBoardMechanics.h"
#include "Game/Levels/Sources/WorldLevels.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"
#include "Game/UI/PopupConfigs.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/GoalViews.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;
using Flow = GameControllerState;

static Animator &FlowAnimator() { return Norvex::ServiceRef<IGameController>()->StateAnimator(); }

static void LogError(const std::string &message, Norvex::CallSite site = std::source_location::current()) {
    if (Norvex::ILogProvider *log = Services::GetLogger<LevelManager>().Error())
        log->Log(message, site);
}

LevelManager::LevelManager(const Config &config, InputControllerService &input, User &user, ILevelDataPayload &payload)
    : levelViewPrototype(config.levelViewPrototype), postWinBoardMechanics(config.postWinBoardMechanics),
      inputController(input.InputController()), payload(payload),
      levelProgression(*user.GetComponent<ILevelProgressionManager>()), fallbackStrategy(user),
      levelRoot(SceneObject::New("LevelRoot")) {
    levelRoot->SurviveSceneLoads();
    postWinBoardMechanics->Initialize(*this);
    const auto events = Services::Event();
    events->AddEventHandler<PlayLevel>(this, &LevelManager::OnPlayLevel);
    events->AddEventHandler<RestartLevel>(this, &LevelManager::OnRestartLevel);
    events->AddEventHandler<ExitingLevel>(this, &LevelManager::OnExitingLevel);
}

LevelManager::~LevelManager() {
    EndLife();
    boardController.reset();
    if (levelRoot)
        Destroy(levelRoot.Get());
}

const AbstractLevelDefinition *LevelManager::UpcomingLevel() const {
    const WorldLevels *levels = WorldLevels::Current();
    return levels && levels->HasLoadedLevelDefinition() ? levels->GetLevelDefinition(levelProgression.UnlockedLevel())
                                                        : nullptr;
}

// Choosing a level

void LevelManager::OnPlayLevel(Norvex::IGameEvent &event) {
    const int32_t wanted = dynamic_cast<PlayLevel &>(event).Level;
    const int32_t level = wanted > 0 ? wanted : levelProgression.UnlockedLevel();
    if (const Ref<LevelDefinition> definition = FindDefinition(levelProgression.GetLevelBundleMapping(level)))
        return CommitLevel(level, definition);

    for (const std::string &substitute : fallbackStrategy.Substitutes()) {
        if (const Ref<LevelDefinition> definition = FindDefinition(substitute)) {
            LogError(Format("Fallback used for a {0}, loaded definition {1}", level, substitute));
            CommitLevel(level, definition);
            fallbackStrategy.InUse = true;
            return;
        }
    }
    LogError(Format("LevelDefinition is still null after applying fallback, levelId: {0}", level));
    OfferToTryAgain();
}

Ref<LevelDefinition> LevelManager::FindDefinition(const std::string &name) {
    ContentLoader &content = ContentLoader::Current();
    const Ref<LevelDefinition> level = content.HasAsset(name) ? content.Load<LevelDefinition>(name) : nullptr;
    return level && level->Check(content) ? level : nullptr;
}

void LevelManager::CommitLevel(int32_t level, const Ref<LevelDefinition> &definition) {
    fallbackStrategy.InUse = false;
    payload.SetCurrentLevel(level);
    payload.SetLevelDefinition(definition);
    payload.SetBlockGoalSet(definition->ActiveBoardState()->CreateBlockGoalSet());
    Services::Event()->Dispatch<LevelDefinitionSetEvent>();
    FlowAnimator().SetTrigger(Flow::PLAY_LEVEL);
}

void LevelManager::OfferToTryAgain() {
    const auto message = BasicMessagePopupConfig::Trouble("asset_downloading_body");
    message->affirmativeText = "Try Now";
    message->affirmativeActions.push_back([] { Services::Event()->Dispatch<PlayLevel>(); });
    const auto giveUp = [] { FlowAnimator().SetTrigger(Flow::NEGATIVE); };
    message->closeActions.push_back(giveUp);
    offerWatch.Begin(message, [giveUp](bool wasShown) {
        if (!wasShown)
            giveUp();
    });
    Services::Popup()->SetNextPopup(message);
}

// Its life

void LevelManager::LoadLevel(const Action &onComplete) {
    NumNoMoveShuffle = 0;
    currentStarCount = 0;
    isWinAnnounced = false;
    if (currentLevelSeed == 0)
        currentLevelSeed = Norvex::Randomizer::RandomSeed();
    inputController.OnLoadLevel();
    levelRoot->SetActive(true);
    CreateBoard();
    levelStateManager.OnLevelLoaded(Board().GetSimulator().GetBlockGoalSet());
    ListenToBoard();
    ListenToEvents(true);

    Animator &flow = FlowAnimator();
    flow.SetBool(Flow::HAS_LEGAL_MOVE, true);
    flow.SetBool(Flow::PAUSED, false);
    for (const std::string_view end : {Flow::WIN_LEVEL, Flow::QUICK_WIN_LEVEL, Flow::LOSE_LEVEL, Flow::QUIT_LEVEL})
        flow.ResetTrigger(end);
    PlayLevelMusic();
    levelProgression.MarkLevelAttempted(payload.CurrentLevel());
    onComplete();

    LevelLoadComplete loaded;
    loaded.levelId = payload.CurrentLevel();
    loaded.difficultyIndicator = payload.DifficultyIndicator();
    Services::Event()->Dispatch(loaded);
}

void LevelManager::CreateBoard() {
    BoardInit init;
    init.tuningData = Norvex::ServiceRef<ILevelTuningManager>()->Apply(payload.CurrentLevel());
    init.blockGoalSet = std::make_shared<BlockGoalSet>(*payload.GetBlockGoalSet());
    boardController = payload.GetLevelDefinition()->CreateBoardController(currentLevelSeed, init);
    BoardController &board = Board();
    Simulator &simulator = board.GetSimulator();
    LevelSimulator::ApplyPropertyOverrides(simulator);
    board.Part<TileSetController>().Sync();

    levelView = Instantiate(levelViewPrototype, levelRoot->GetTransform());
    levelView->Show(board);
    board.FinalizeBoard(true);
    board.InitializeBlockGoalViews();
    gameMoves.Bind({this, [this] { return boardController->GetCurrentMoveCount(); }},
                   {this, [this](int32_t moves) { boardController->SetCurrentMoveCount(moves); }});
    blockScoreController.emplace(board);

    // As they have been tuned.
    const BlockGoalSet *goals = simulator.GetBlockGoalSet();
    gameStartGoalCount = goals ? goals->TotalGoalCount() : 0;
    goalStartingAmounts.clear();
    for (int32_t goal = 0; goals && goal < static_cast<int32_t>(goals->Goals().size()); ++goal)
        goalStartingAmounts.push_back(GoalCurrentAmount(goal));
}

void LevelManager::ListenToBoard() {
    Executor &commands = Board().Commands();
    commands.Subscribe<IncrementMove>(Delegate(this, &LevelManager::OnMove));
    commands.Subscribe<GenericAlert>(Delegate(this, &LevelManager::OnAlert));
    commands.Subscribe<ResolveEnd>(Delegate(this, &LevelManager::OnResolveEnd));
}

void LevelManager::ListenToEvents(bool listens) {
    const auto events = Services::Event();
    const auto listen = [&]<typename Event>(void (LevelManager::*handler)(Event &)) {
        if (listens)
            events->AddEventHandler<Event>(this, handler);
        else
            events->RemoveEventHandler<Event>(this, handler);
    };
    listen(&LevelManager::OnEnterPlay);
    listen(&LevelManager::OnReEnterGame);
    listen(&LevelManager::OnDesperateBuyKeepPlaying);
    listen(&LevelManager::OnIncrementScore);
    listen(&LevelManager::OnIncrementScoreUI);
    listen(&LevelManager::OnForceScore);
    listen(&LevelManager::OnStarCountChanged);
    listen(&LevelManager::OnWinLevel);
    listen(&LevelManager::OnWinLevelWithStars);
    listen(&LevelManager::OnQuickWinLevel);
    listen(&LevelManager::OnLoseLevelFlow);
    listen(&LevelManager::OnPostWinLevelFlow);
}

void LevelManager::Unload() {
    if (!levelStateManager.IsLevelLoaded())
        return;
    LevelUnloadComplete unloaded;
    unloaded.levelId = payload.CurrentLevel();
    Services::Event()->Dispatch(unloaded);
    ListenToEvents(false);
    levelStateManager.OnLevelUnloaded();
    currentLevelSeed = 0;
    gameScore.Reset();
    gameMoves.Reset();
    inputController.OnUnloadLevel();
    blockScoreController.reset();
    boardController.reset();
    // It ends with the frame; until then its camera must not be taken for that of the next level.
    levelView->Host()->SetActive(false);
    Destroy(levelView->Host());
    levelView = nullptr;
    levelRoot->SetActive(false);
}

void LevelManager::OnRestartLevel() {
    Unload();
    Services::Async()->OnNextFrame(Action(this, [this] { LoadLevel({}); }));
}

void LevelManager::OnExitingLevel() {
    Unload();
    Services::Config()->Get<LevelMappingConfig>()->Apply();
    Services::Config()->Get<LevelDeltasConfig>()->Apply();
}

void LevelManager::OnReEnterGame(ReEnterGame &event) {
    static constexpr std::string_view context = "LevelManager.OnReEnterGame()";
    static constexpr std::string_view endContext = "LevelManager.OnReEnterGame().onComplete()";
    Board().GetSimulator().InjectInput<ReEnterGameInput>(context, true);
    Board().Resolve(context, IBoardController::ResolveCallback(this, [this, callback = event.Callback](bool) {
                        Board().GetSimulator().InjectInput<ReEnterGameInput>(endContext, false);
                        callback();
                        levelStateManager.CheckState();
                    }));
}

void LevelManager::OnPostWinLevelFlow(PostWinLevelFlow &event) { postWinBoardMechanics->Execute(event.Callback); }

void LevelManager::PlayLevelMusic() const {
    if (Norvex::MusicDefinition *music = payload.GetLevelDefinition()->musicDefinition.Get())
        Services::Sound()->PlayMusic(music);
}

// Moves, score and stars

void LevelManager::OnMove(IncrementMove &) {
    gameMoves.ConsumeMove();
    LevelMoveConsume consumed;
    consumed.value = gameMoves.GetValue();
    Services::Event()->Dispatch(consumed);
}

void LevelManager::OnForceScore(ForceScoreEvent &event) {
    gameScore.SetValue(event.Value);
    gameScore.SetUIValue(event.Value);
    Services::Event()->RemoveEventHandler<IncrementScoreEvent>(this, &LevelManager::OnIncrementScore);
    Services::Event()->RemoveEventHandler<IncrementScoreUIEvent>(this, &LevelManager::OnIncrementScoreUI);
}

// Events collect stars as a goal that never ends.
void LevelManager::OnStarCountChanged(StarCountChanged &event) {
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

    bool isCollected = false;
    for (const Ref<BlockGoalViewSet> &set : Board().questGoalViewSets) {
        const std::vector<GoalView *> views = set->GoalViews();
        const auto view = std::ranges::find(views, goal->Id(), &GoalView::Id);
        for (int32_t star = event.OldValue; view != views.end() && star < event.NewValue; ++star) {
            set->Consume(static_cast<int32_t>(view - views.begin()), event.Doober.Get(),
                         event.Transforms.at(star)->Position(), 1, false, false);
            isCollected = true;
        }
    }
    if (!isCollected)
        return;
    InLevelCollection collected;
    collected.Count = event.NewValue - event.OldValue;
    Services::Event()->Dispatch(collected);
}

void LevelManager::OnAlert(GenericAlert &command) {
    if (!dynamic_cast<const MatchGame::Shuffle *>(command.dispatchedBy))
        return;
    ++NumNoMoveShuffle;
    Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(WendalCanvasEffectType::NO_MATCHES);
}

// Its end

void LevelManager::OnResolveEnd(ResolveEnd &) {
    const Norvex::ServiceRef<IGameController> flow;
    if (flow->IsInState(Flow::PLAY_GAME_STATE) || flow->IsInState(Flow::SHOW_GAME_TUTORIALS_STATE))
        CheckForEnd();
}

// The last turn may have ended while the player was asked something.
void LevelManager::OnEnterPlay(EnterPlayGameBehaviour &) {
    if (Board().ResolveCount() == 0 && levelStateManager.CheckState() != LevelState::PLAYING)
        CheckForEnd();
}

void LevelManager::CheckForEnd() {
    if (isWinAnnounced)
        return;
    switch (levelStateManager.CheckState()) {
    case LevelState::LOST:
        return Lose();
    case LevelState::WON:
        if (!OnMoveComplete(true))
            return Win();
        // Whoever holds the win back is to play a further turn. If none follows, the level is over all the same.
        Services::Async()->OnNextFrame(Delegate(this, &LevelManager::EndHeldWin));
        return;
    default:
        OnMoveComplete(false);
    }
}

void LevelManager::EndHeldWin() {
    if (isWinAnnounced || levelStateManager.State != LevelState::WON)
        return;
    if (Board().ResolveCount() > 0)
        Services::Async()->OnNextFrame(Delegate(this, &LevelManager::EndHeldWin));
    else
        Win();
}

void LevelManager::Win() {
    if (std::exchange(isWinAnnounced, true))
        return;
    Simulator &simulator = Board().GetSimulator();
    simulator.IncrementScore(gameMoves.GetValue() * PostWinBoardMechanics::ScorePerMove, simulator.CountingQueue());
    blockScoreController->CountRest();
    EndWon(Flow::WIN_LEVEL);
}

// The board hears nothing of this.
void LevelManager::OnQuickWinLevel(QuickWinLevel &) {
    if (std::exchange(isWinAnnounced, true))
        return;
    const int32_t bonus = gameMoves.GetValue() * PostWinBoardMechanics::ScorePerMove;
    gameScore.AddValue(bonus);
    gameScore.AddUIValue(bonus);
    EndWon(Flow::QUICK_WIN_LEVEL);
}

void LevelManager::OnWinLevelWithStars(WinLevelWithStars &event) {
    if (std::exchange(isWinAnnounced, true))
        return;
    ForceScoreEvent score;
    score.Value = payload.GetLevelDefinition()->modelPrototype.GetScoreWithStars(event.Stars);
    Services::Event()->Dispatch(score);
    EndWon(Flow::WIN_LEVEL);
}

void LevelManager::EndWon(std::string_view trigger) {
    levelStateManager.State = LevelState::WON;
    DispatchPreWinEvent();
    FlowAnimator().SetTrigger(trigger);
}

// Before the player's progress goes on.
void LevelManager::DispatchPreWinEvent() const {
    LevelPreWinEvent event;
    event.levelNumber = payload.CurrentLevel();
    event.levelDifficulty = payload.DifficultyIndicator();
    event.currentScore = gameScore.GetValue();
    event.attempts = levelProgression.Levels()[event.levelNumber].Attempts();
    event.isLevelingUp = levelProgression.UnlockedLevel() == event.levelNumber;
    const int32_t next = std::min(event.levelNumber + 1, levelProgression.MaxLevel());
    event.isUnlockingIsland = levelProgression.UnlockedEpisode() < levelProgression.GetEpisodeFromLevel(next);
    event.isCompletingIsland = event.isUnlockingIsland || event.levelNumber >= levelProgression.MaxLevel();
    Services::Event()->Dispatch(event);
}

void LevelManager::Lose() {
    levelStateManager.State = LevelState::LOST;
    FlowAnimator().SetBool(Flow::HAS_LEGAL_MOVE, !Board().HasNoLegalMoves());
    FlowAnimator().SetTrigger(Flow::LOSE_LEVEL);
}

// Goals

int32_t LevelManager::GoalStartingAmount(int32_t index) const {
    return IsInside(index, static_cast<int>(goalStartingAmounts.size())) ? goalStartingAmounts[index] : 0;
}

int32_t LevelManager::GoalCurrentAmount(int32_t index, const Simulator *simulator) const {
    if (!simulator && boardController)
        simulator = &Board().GetSimulator();
    const BlockGoalSet *goals = simulator ? simulator->GetBlockGoalSet() : nullptr;
    if (!goals || !IsInside(index, static_cast<int>(goals->Goals().size())))
        return 0;
    const BlockGoal &goal = goals->Goals()[index];
    const BlockDetector *detector = goal.blockDetector.Get();
    if (detector && detector->customProgress)
        return detector->customProgress->Progress(simulator->Board());
    if (const Mechanic *mechanic = simulator->Mechanics().Find(detector ? IdOf(detector->mechanicProgress) : NameId()))
        return mechanic->TotalProgressIndex() - mechanic->CurrentProgressIndex();
    return goal.count;
}

std::optional<float> LevelManager::GoalRatio(int32_t index, const Simulator *simulator) const {
    const int32_t start = GoalStartingAmount(index);
    if (start == 0)
        return {};
    return 100.0f * static_cast<float>(start - GoalCurrentAmount(index, simulator)) / static_cast<float>(start);
}

// Descriptions

void LevelManager::Config::Describe(TypeDescription<Config> type) {
    type.Field<&Config::levelViewPrototype>("levelViewPrototype")
        .Field<&Config::postWinBoardMechanics>("postWinBoardMechanics");
}
void LevelManager::Describe(TypeDescription<LevelManager> type) {
    type.Interface<ILevelManager>()
        .Constructor<const Config &, InputControllerService &, User &, ILevelDataPayload &>()
        .Mark(Norvex::ServiceConfigurationAttribute::Of<Config>());
}
void LevelManagerInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<ILevelManager>(std::make_shared<LevelManager::Config>(config));
}
void LevelManagerInstaller::Describe(TypeDescription<LevelManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<ILevelManager, LevelManager>>().Field<&LevelManagerInstaller::config>("config");
}
DESCRIBED_TYPE(LevelManager, "Tarrowby.LevelManager")
DESCRIBED_TYPE(LevelManagerInstaller, "Tarrowby.LevelManagerInstaller")

}
