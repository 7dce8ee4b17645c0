#include "LevelEditor/Board/BoardInspectorController.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Desktop/Foldouts.h"
#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Engine/UI/Motion/Tween.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Board/LevelWinRate.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"
#include "LevelEditor/Generators/AbstractsLevelGenerator.h"
#include "LevelEditor/Inspectors/SubInspectorContainer.h"
#include "LevelEditor/MoveAI/MoveQualityTable.h"
#include "LevelEditor/MoveAI/QuietBoardServices.h"
#include "LevelEditor/Soak/SoakTesterController.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Presentation/Views/TileViews.h"

// Playing the edited board, and finding out how hard it is.
namespace LevelEditor {

using namespace MatchGame;

namespace {

// Whoever watches needs time for what happens.
class PlayedBoardServices final : public QuietBoardServices {
public:
    using QuietBoardServices::QuietBoardServices;
    float DurationOf(const Norvex::TweenDefinition &tween) const override { return tween.Duration(); }
    float DurationOf(const Hostside::AnimationClip &clip) const override { return clip.Length(); }
};

template <typename... Values>
Norvex::PexlarDataTableRow RowOf(const Values &...values) {
    auto row = std::make_shared<Norvex::PexlarDataTableItem>();
    (row->fields.push_back(std::make_shared<Norvex::GenericDataField<Values>>(values)), ...);
    return row;
}

}

struct BoardInspectorController::PlayedBoard {
    PlayedCopy copy;
    std::unique_ptr<BoardServices> services;
    std::shared_ptr<BoardController> board;
    // Asked for in the middle of a cascade, it follows that.
    bool isShuffleDue = false;

    PlayedBoard(const EditedFile &file, int32_t seed, bool useRuntimeColors) : copy(file) {
        constexpr int32_t movesWithoutLevel = 30;
        const AbstractLevelDefinition *const level = copy.Level();
        services = std::make_unique<PlayedBoardServices>(BoardServices::Current(), level, useRuntimeColors);
        BoardInit init;
        init.seed = seed;
        init.services = services.get();
        init.moveCount = level && level->MoveCount() > 0 ? level->MoveCount() : movesWithoutLevel;
        if (level)
            init.gameMode = level->GameMode();
        board = BoardController::Create(copy.Board(), init);
        LevelSimulator::ApplyPropertyOverrides(board->GetSimulator());
    }
};

// --- Its place in the editor ---

void BoardInspectorController::PreparePlaying() {
    boardViewer->GetMoveCountDelegate = [this] {
        return played ? played->board->GetCurrentMoveCount() : GetLevelMoveCount();
    };
    boardViewer->RefreshMoveCountText();
    ShowPlayButtons(false);
    if (editor)
        RefreshRuntimeColorPanel(*BoardState());
    MoveQualityTable::SetupHeaders(*aiDataTable);
    const std::vector<int> colorWidths{76, 108, 132, 132, 156};
    runtimeColorDataTable->SetHeaderLabels(
        {"Color", "Base Color", "Base Color (%)", "Dynamic Color", "Dynamic Color (%)"}, &colorWidths);
    OnAssetDirty.Add({this, &BoardInspectorController::OnLevelChanged});
    OnAssetUndoRedo.Add({this, &BoardInspectorController::OnLevelChanged});
    AssetStore::Current().Changing.Add({this, &BoardInspectorController::OnAssetsChanging});
    PexlarAssetPostprocessor::PostProcessAllAssetsDelegate().Add(
        {this, [this](const PexlarAssetPostprocessor::Paths &paths) {
             ReplaceOutdatedBoard();
             if (std::ranges::count(paths.front(), PexlarAssetDatabase::GetAssetPath(boardInspectorConfig.Get())) == 0)
                 return;
             FillPalette();
             OnBlockManagementTabSelect(blockMgrSettings.elementTabs->SelectedTabIndex());
         }});
}

void BoardInspectorController::OnLevelChanged() {
    // They play what is being saved.
    if (!isSaving)
        winRate->End();
    boardViewer->RefreshMoveCountText(bool(played));
    // Saving rests until another tool is chosen, also where the board couldn't be played.
    if (curSelectMode == ESelectMode::Play)
        SetSaveUndoEnabled(false);
}

void BoardInspectorController::OnParentLevelSaved(AbstractInspectorController &) {
    if (!editor)
        return;
    boardViewer->RefreshMoveCountText();
    SetBMFDataSource();
    SetOtherDataListViewDataSource();
    RefreshRuntimeColorPanel(*BoardState());
    RefreshConfigTabs();
}

BoardInspectorController::SharedState &BoardInspectorController::SHARED_STATE() {
    static constinit ProcessWide<SharedState> state;
    return state.Get();
}

// It opens as the last one was left, once its tabs have told which of them is open.
void BoardInspectorController::PostInit() {
    postInited = true;
    if (!UserSettingsDefinitionBoardEditing::Instance().restoreState || !editor)
        return;
    const SharedState last = SHARED_STATE();
    if (last.lastSetModeOp)
        MainTabSelect(last.selectedTab);
    SetMode(last.selectMode);
    if (!last.lastSetModeOp)
        MainTabSelect(last.selectedTab);
}

void BoardInspectorController::OnResizerStateChanged() {
    UserSettingsDefinitionBoardEditing &user = UserSettingsDefinitionBoardEditing::Instance();
    if (postInited && std::exchange(user.boardInspectorSettings.openResizer, settings.resizer->IsOpen()) !=
                          settings.resizer->IsOpen())
        user.SaveSettings();
}

void BoardInspectorController::OnProjectTabSelect() { boardViewer->SetBoardActive(true); }
void BoardInspectorController::OnProjectTabDeselect() { boardViewer->SetBoardActive(false); }

BoardController *BoardInspectorController::playableBoardController() const {
    return played ? played->board.get() : nullptr;
}

// Boards know the rules, colours and spawners by their places. Levels have only boards of their own, which are copies.
void BoardInspectorController::OnAssetsChanging(std::string_view path) {
    const ContentIndex::File *const file = AssetStore::Current().Index().Find(path);
    // Then the level has the board of another one.
    if (!editor)
        winRate->End();
    if (!editor || !file || !file->type || !file->type->DerivesFrom(Type::Of<NamedAsset>()) ||
        file->type->DerivesFrom(Type::Of<AbstractLevelDefinition>()))
        return;
    if (curSelectMode == ESelectMode::Play)
        SetMode(ESelectMode::Place);
    winRate->End();
    ClearBoard();
    isBoardOutdated = true;
}

void BoardInspectorController::ReplaceOutdatedBoard() {
    if (std::exchange(isBoardOutdated, false))
        LoadBoard();
}

// --- Playing ---

void BoardInspectorController::TellProblem(std::string_view what, const std::exception &error) {
    editorConfig->ShowNotifyAutohide(Format("{0}: {1}", what, error.what()), 5, Norvex::NotifySequence::None,
                                     Norvex::InfoType::Warning);
}

void BoardInspectorController::LogToConsole(const std::string &text) {
    if (consoleLogger)
        consoleLogger->NewLine(text);
}

void BoardInspectorController::SetBoardInputEnabled(bool enabled) {
    for (const auto &gesture : gestureDetectors)
        gesture->SetEnabled(enabled);
}

void BoardInspectorController::ShowPlayButtons(bool isPlaying) {
    settings.restartPlaymodeBtn->SetActive(isPlaying);
    settings.soakTesterBtn->SetActive(!isPlaying);
    settings.winRateBtn->SetActive(!isPlaying);
    if (settings.colorizeBoardBtn)
        settings.colorizeBoardBtn->SetActive(!isPlaying);
    if (settings.generateLevelsBtn)
        settings.generateLevelsBtn->SetActive(!isPlaying &&
                                              AbstractsLevelGenerator::IsAbstractsRelated(assetToEdit.Get()));
}

void BoardInspectorController::DoPlayMode() {
    if (!editor || InEmbeddedConfigWorkflow())
        return;
    KillPlayMode(false);
    SetSaveUndoEnabled(false);
    ShowPlayButtons(true);
    const PexlarError result = SyncDefinitions();
    if (!result.NoError())
        return result.ShowNotification(*editorConfig);
    const UserSettingsDefinitionBoardEditing &user = UserSettingsDefinitionBoardEditing::Instance();
    const int32_t seed = user.GetRandomSeed();
    LogToConsole(Format("Board Seed: {0}", seed));
    try {
        played = std::make_shared<PlayedBoard>(*FileOfAsset(), seed, user.useRuntimeColorsPlayMode);
    } catch (const std::exception &error) {
        return TellProblem("The board can't be played", error);
    }
    boardController->View().Host()->SetActive(false);
    disableMainTabPanel->SetActive(true);
    boardViewer->ActivateBoardController(played->board, true, BoardOverlayManager::PlayMode);
    CreateGestures();
    Simulator &simulator = played->board->GetSimulator();
    simulator.InjectInput<GameEntranceInput>(ENTERING_CONTEXT, true);
    ResolvePlayed(ENTERING_CONTEXT,
                  [this] { played->board->GetSimulator().InjectInput<GameEntranceInput>(ENTERING_CONTEXT, false); });
    ShowRuntimeColorWeights(played->copy.Board());
}

void BoardInspectorController::CreateGestures() {
    PexlarEventTrigger &trigger = *boardViewer->EventTriggerComp();
    const Camera *const camera = boardViewer->BoardCamera();
    const Simulator &simulator = played->board->GetSimulator();
    const auto add = [&]<typename Gesture>(std::type_identity<Gesture>, auto onDetected, auto... more) {
        gestureDetectors.push_back(
            std::make_unique<Gesture>(trigger, camera, typename Gesture::Callback(this, onDetected), more...));
    };
    gestureDetectors.clear();
    if (simulator.GetInput<SwapInput>()) {
        const auto swap = [this](const DualVector2 &cells) { HandleSwapGesture(cells); };
        add(std::type_identity<PexlarSwapBlocksGesture>(), swap);
        add(std::type_identity<PexlarSwapBlocksClickGesture>(), swap, [this](const Vector2Int &cell) {
            const BoardModel &board = played->board->Board();
            BlockModel *const block = board.TryGetBlockModel(Vector3Int(cell, boardInspectorConfig->DefaultDepth()));
            return block && board.GetBool(*block, Properties::Key::BreakableTap);
        });
    }
    if (simulator.GetInput<DoubleTapInput>())
        add(std::type_identity<PexlarDoubleTapGesture>(), [this](const Vector2Int &cell) {
            played->board->GetSimulator().InjectInput<DoubleTapInput>(DOUBLE_TAP_CONTEXT, cell);
            ResolvePlayed(DOUBLE_TAP_CONTEXT);
        });
    if (simulator.GetInput<SingleTapInput>())
        add(std::type_identity<PexlarSingleTapGesture>(), [this](const Vector2Int &cell) {
            played->board->GetSimulator().InjectInput<SingleTapInput>(SINGLE_TAP_CONTEXT, cell);
            ResolvePlayed(SINGLE_TAP_CONTEXT);
        });
}

void BoardInspectorController::HandleSwapGesture(const DualVector2 &cells) {
    if (!played)
        return;
    played->board->GetSimulator().InjectInput<SwapInput>(SWAP_CONTEXT, cells);
    ResolvePlayed(SWAP_CONTEXT);
}

// What comes at its end is lost with the board.
void BoardInspectorController::ResolvePlayed(std::string_view context, std::function<void()> onComplete) {
    const auto goOn = [this] {
        SetBoardInputEnabled(true);
        boardViewer->RefreshMoveCountText(true);
        if (std::exchange(played->isShuffleDue, false))
            ShuffleBoardPlayMode();
    };
    SetBoardInputEnabled(false);
    try {
        played->board->Resolve(context, IBoardController::ResolveCallback(this, [goOn, onComplete](bool) {
                                   if (onComplete)
                                       onComplete();
                                   goOn();
                               }));
    } catch (const std::exception &error) {
        editorConfig->ShowNotifyAutohide("Exception occurred while playing");
        Console::Error(error.what());
        goOn();
    }
}

void BoardInspectorController::KillPlayMode(bool delayGestureDispose) {
    if (!gestureDetectors.empty()) {
        SetBoardInputEnabled(false);
        Gestures former = std::exchange(gestureDetectors, {});
        if (delayGestureDispose)
            formerGestures = std::move(former);
    }
    ShowPlayButtons(false);
    disableMainTabPanel->SetActive(false);
    if (!played)
        return;
    // The goals that are seen are those of the edited board then.
    played->board->blockGoalViewSets.clear();
    boardController->View().Host()->SetActive(true);
    boardViewer->ActivateBoardController(boardController, false, GetOverlayRedrawFlags());
    played.reset();
    FadeLayersAnew();
    OnBoardElementOverlayUpdate(-1);
}

void BoardInspectorController::OnRestartPlaymode() {
    KillPlayMode(false);
    DoPlayMode();
}

void BoardInspectorController::ShuffleBoardPlayMode() {
    if (!played)
        return;
    if (played->board->ResolveCount() > 0) {
        played->isShuffleDue = true;
        return;
    }
    Simulator &simulator = played->board->GetSimulator();
    simulator.InjectInput<ShuffleInput>(SHUFFLE_CONTEXT, true);
    simulator.SetBoolData(Simulator::DataKey::ForceShuffle, true);
    ResolvePlayed(SHUFFLE_CONTEXT,
                  [this] { played->board->GetSimulator().SetBoolData(Simulator::DataKey::ForceShuffle, false); });
}

// --- What the moves are worth ---

void BoardInspectorController::CalculateMoveQuality() {
    if (!played)
        return;
    const BoardGoalSetting &goals = boardInspectorConfig->goalSettings;
    if (!goals.availableBoardMovesHelperDefinition || !goals.defaultMoveAISettings)
        return LogToConsole("MoveAI not available; please modify board inspector config");
    if (!availableBoardMovesHelper)
        availableBoardMovesHelper = goals.availableBoardMovesHelperDefinition->Create();
    const AbstractLevelDefinition *const level = played->copy.Level();
    const std::string gameMode = level ? level->GameMode() : "";
    const std::unique_ptr<MoveAI> ai = goals.CreateMoveAI(gameMode);
    const MoveAISettings *const aiSettings = goals.GetMoveAISettings(gameMode);
    if (ai->AiQuality == MoveAISettings::AIQuality::Random && aiSettings)
        ai->AiQuality = aiSettings->defaultAiQuality;
    Simulator &simulator = played->board->GetSimulator();
    ai->Setup(simulator, -1);
    std::vector<MoveAI::Move> moves = availableBoardMovesHelper->FindBlocks(simulator.Board());
    MoveAI::LevelProgressInfo progress;
    std::vector<MoveAI::MoveQualityInfo> qualities;
    if (!ai->GetBestMove(moves, *played->board, progress, &qualities))
        return LogToConsole("No available moves");
    MoveQualityTable::Show(*aiDataTable, qualities);
    aiDataTable->HorzScrollbarCallback(0);
    LogToConsole(Format("potential moves: {0} ({1})", qualities.size(), Convert<std::string>(Value(ai->AiQuality))));
}

// --- Colours ---

void BoardInspectorController::ShowRuntimeColorWeights(const BoardStateDefinition &state) {
    const bool isEnabled = UserSettingsDefinitionBoardEditing::Instance().useRuntimeColorsPlayMode;
    LogToConsole(Format("RuntimeColorSystem Enabled: {0}", isEnabled ? "True" : "False"));
    if (isEnabled)
        LogToConsole("Level Runtime Color Ratios: " + state.runtimeColorInfo.ToString());
    BoardModel &board = played->board->Board();
    auto *const factory = dynamic_cast<RandomBlockModelFactory *>(board.ColorFactory());
    std::vector<Norvex::PexlarDataTableRow> rows;
    if (factory) {
        int32_t totalWeight = 0, totalDynamicWeight = 0;
        for (const RandomBlockModelFactory::Entry &entry : factory->Entries()) {
            totalWeight += entry.weight;
            totalDynamicWeight += std::max(entry.dynamicWeight, 0);
        }
        const auto shareOf = [](int32_t weight, int32_t total) {
            return Format("{0:N2}%", total > 0 ? 100.0F * float(weight) / float(total) : 0);
        };
        for (const RandomBlockModelFactory::Entry &entry : factory->Entries()) {
            const ColorSet::Color *const color =
                board.Definition().colorSet->GetColor(entry.block->FirstVariantIndex());
            rows.push_back(RowOf(color ? color->name : std::string(), std::to_string(entry.weight),
                                 shareOf(entry.weight, totalWeight), std::to_string(entry.dynamicWeight),
                                 shareOf(std::max(entry.dynamicWeight, 0), totalDynamicWeight)));
        }
    }
    runtimeColorDataTable->DataSource()->Replace(std::move(rows));
}

void BoardInspectorController::RefreshRuntimeColorPanel(const BoardStateDefinition &state) {
    if (otherDataSettings.colorRatioInfoText)
        otherDataSettings.colorRatioInfoText->SetText(state.runtimeColorInfo.ToString());
    if (otherDataSettings.rcwEnabledToggle)
        otherDataSettings.rcwEnabledToggle->SetOnWithoutNotify(state.runtimeColorInfo.enabled);
}

void BoardInspectorController::OnRCWEnableToggle(bool active) {
    BoardStateDefinition *const state = BoardState();
    if (!state)
        return;
    state->runtimeColorInfo.enabled = active;
    RefreshRuntimeColorPanel(*state);
    SetDirty();
}

// --- How hard it is ---

void BoardInspectorController::OnWinRate() {
    if (!dynamic_cast<const AbstractLevelDefinition *>(assetToEdit.Get()))
        return void(editorConfig->ShowNotifyAutohide("Only a level can be won"));
    if (TellOfProblems())
        return;
    SyncDefinitions().ShowNotification(*editorConfig);
    try {
        winRate->Begin(std::make_shared<PlayedCopy>(*FileOfAsset()));
    } catch (const std::exception &error) {
        TellProblem("The level can't be played", error);
    }
}

void BoardInspectorController::OnSoakTest() {
    SyncDefinitions().ShowNotification(*editorConfig);
    const Ref<SoakTesterDefinition> session = ContentLoader::Current().Load<SoakTesterDefinition>(winRateSession);
    auto *const tester = dynamic_cast<SoakTesterController *>(
        settings.soakTesterContainer->ShowAssetInspector(*session, "Soak test", {}, true, true, nullptr, {true}));
    if (tester)
        tester->InjectLevels({assetPath()});
}

void BoardInspectorController::OnGenerateLevels() {
    const auto *const level = dynamic_cast<const AbstractLevelDefinition *>(GetMainAsset().Get());
    if (!level) {
        Norvex::Services::GetLogger<BoardInspectorController>().Error(
            "Tried to generate levels but LevelDefinition was null.");
        return;
    }
    // They are copies of its file.
    if (!Dirty() || OnSave())
        abstractsLevelGenerator->GenerateLevels(*level);
}

void BoardInspectorController::BoardInspectorSettings::Describe(TypeDescription<BoardInspectorSettings> type) {
    using Self = BoardInspectorSettings;
    type.Fields<&Self::resizer, &Self::soakTesterContainer, &Self::colorizeBoardBtn, &Self::soakTesterBtn,
                &Self::winRateBtn, &Self::restartPlaymodeBtn, &Self::generateLevelsBtn, &Self::blockRemapToggle>();
}

}
