/*
 * Carries out the buttons over the board: measuring the win rate, testing and playing the level,
 * generating further levels, painting and checking. The handlers work on the asset that the
 * inspector edits and leave the work itself to the inspector, the win rate, a tester or the
 * generator. Those that measure, test or check call SyncDefinitions first and show its result, so
 * the order of steps within a handler matters. The soak test and the game share OpenTest, which
 * differs only in panel, session and title.
 */
#include "LevelEditor/Board/BoardToolBar.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/LevelWinRate.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Generators/IAbstractsLevelGenerator.h"
#include "LevelEditor/Inspectors/SubInspectorContainer.h"
#include "LevelEditor/Soak/ISoakTesterController.h"
#include "LevelEditor/Workbench/ValidationReport.h"
#include "MatchGame/Mechanics/Turn/FinalizeBoard.h"

#include <chrono>

namespace LevelEditor {

using MatchGame::AbstractLevelDefinition;

void BoardToolBar::OnWinRate() {
    // The cast gives null for another kind of asset, and also if nothing is being edited.
    if (!dynamic_cast<const AbstractLevelDefinition *>(inspector->assetToEdit.Get()))
        return void(editorConfig->ShowNotifyAutohide("Only a level can be won"));
    if (inspector->TellOfProblems())
        return;
    inspector->SyncDefinitions().ShowNotification(*editorConfig);
    try {
        // The copy is made before Begin is entered, so if making it throws, no new measurement
        // begins and the user is told why.
        winRate->Begin(std::make_shared<PlayedCopy>(*inspector->FileOfAsset()));
    } catch (const std::exception &error) {
        inspector->TellProblem("The level can't be played", error);
    }
}

void BoardToolBar::EndWinRate() { winRate->End(); }

// Closes the panel that wasn't asked for, then shows the test that `session` refers to in `panel`.
// With playInGameContainer as `panel`, for example, soakTesterContainer is closed.
ISoakTesterController *BoardToolBar::OpenTest(SubInspectorContainer &panel, const WeakReference &session,
                                              const std::string &title) {
    inspector->SyncDefinitions().ShowNotification(*editorConfig);
    (&panel == soakTesterContainer ? playInGameContainer : soakTesterContainer)->Close();
    const Ref<DataAsset> test = ContentLoader::Current().Load<DataAsset>(session);
    auto *const tester =
        dynamic_cast<ISoakTesterController *>(panel.ShowAssetInspector(*test, title, {}, true, true, nullptr, {true}));
    // The tester gets the level as a list with a single path, not as the asset in memory.
    if (tester)
        tester->InjectLevels({inspector->assetPath()});
    return tester;
}

// The returned tester is ignored, as this only opens the test with the level in it. OnPlayInGame
// goes further and starts it.
void BoardToolBar::OnSoakTest() { OpenTest(*soakTesterContainer, winRateSession, "Soak test"); }

void BoardToolBar::OnPlay() { inspector->SetMode(ESelectMode::Play); }

// Choosing the tool opens the page that belongs to it, so the page that was open before is opened again.
void BoardToolBar::OnEndPlay() {
    const BoardInspectorController::EMainTabs page = inspector->OpenTab();
    inspector->SetMode(ESelectMode::Place);
    // If the page is the X-ray tab, OnMainTabSelect changes the mode from Place to XRay, so Place
    // isn't necessarily the mode that remains.
    inspector->MainTabSelect(page);
}

void BoardToolBar::OnPlayInGame() {
    if (!dynamic_cast<const AbstractLevelDefinition *>(inspector->assetToEdit.Get()))
        return void(editorConfig->ShowNotifyAutohide("Only a level can be played in the game"));
    if (inspector->TellOfProblems())
        return;
    if (ISoakTesterController *const tester = OpenTest(*playInGameContainer, byHandSession, "In the game"))
        tester->StartAnew();
}

// If the level has unsaved changes and OnSave returns false, nothing is generated. Without such
// changes, generating starts at once.
void BoardToolBar::OnGenerateLevels() {
    const auto *const level = dynamic_cast<const AbstractLevelDefinition *>(inspector->GetMainAsset().Get());
    if (!level) {
        Norvex::Services::GetLogger<BoardInspectorController>().Error(
            "Tried to generate levels but LevelDefinition was null.");
        return;
    }
    // Unsaved changes are saved first, as the generated levels are copies of the file.
    if (!inspector->Dirty() || inspector->OnSave())
        abstractsLevelGenerator->GenerateLevels(*level);
}

void BoardToolBar::OnPaintBoard() {
    if (!inspector->HasBoard() || inspector->InEmbeddedConfigWorkflow())
        return;
    const MatchGame::BoardStateDefinition &state = *inspector->BoardState();
    // The board definition itself may be absent, so it is tested before its mechanic. The user is
    // told of a missing definition, whereas a mechanic that the simulator lacks ends the method
    // silently below.
    if (!state.boardDefinition || !state.boardDefinition->finalizeMechanicDefinition)
        return (void)editorConfig->ShowNotifyAutohide("Finalize mechanic not set!");
    auto *const colors = inspector->editorBoardController()->GetSimulator().GetMechanic<MatchGame::FinalizeBoard>();
    if (!colors)
        return;
    // Seeding from the clock lets a further click give other colours. The cast keeps the low 32
    // bits of the count, which are the ones that change between two clicks.
    inspector->Editor().Board().random.Seed(int32_t(std::chrono::system_clock::now().time_since_epoch().count()));
    // Runs only the mechanic that chooses the colours, not the others that run at the start of a game.
    MatchGame::Queue unseen(MatchGame::Queue::Sink::None);
    colors->Finalize(unseen);
    inspector->ApplyEdit();
    inspector->ShowEditedBoard();
    // The X-ray list holds copies of the elements, so it would go on showing the old colours if it
    // weren't filled again.
    if (inspector->SelectMode() == ESelectMode::XRay)
        inspector->XRay().Refresh();
}

void BoardToolBar::OnCheck() {
    if (inspector->InEmbeddedConfigWorkflow())
        return;
    inspector->SyncDefinitions().ShowNotification(*editorConfig);
    // Adds first what a save would add by itself, so that the check doesn't report it as missing.
    const PexlarFuncRPC &beforeSaving = editorConfig->MainConfig()->rpcDefs.assetPreSaveRPC;
    // The configuration may have no such function, in which case the level is checked as it
    // stands.
    if (beforeSaving.IsValid())
        beforeSaving.ExecuteStatic({ToValue(inspector->assetToEdit.Get())});
    ValidationReport(inspector->GetTransform()).Check(inspector->assetToEdit.Get(), inspector->assetPath());
}

void BoardToolBar::OnRestartPlaymode() { inspector->Play().OnRestartPlaymode(); }

// Without a generator, nothing can be at work, so the answer is false.
bool BoardToolBar::IsAtWork() const { return abstractsLevelGenerator && abstractsLevelGenerator->IsAtWork(); }

void BoardToolBar::ShowPlayButtons(bool isPlaying) {
    restartPlaymodeBtn->SetActive(isPlaying);
    endPlaymodeBtn->SetActive(isPlaying);
    strokesHint->SetActive(!isPlaying);
    playBtn->SetActive(!isPlaying);
    playInGameBtn->SetActive(!isPlaying);
    soakTesterBtn->SetActive(!isPlaying);
    winRateBtn->SetActive(!isPlaying);
    // This button and the next may be absent, unlike those above, which are used without a test.
    if (colorizeBoardBtn)
        colorizeBoardBtn->SetActive(!isPlaying);
    if (generateLevelsBtn)
        generateLevelsBtn->SetActive(!isPlaying && BoardEditingUtil::IsAbstractsRelated(inspector->assetToEdit.Get()));
}

void BoardToolBar::Describe(TypeDescription<BoardToolBar> type) {
    using Self = BoardToolBar;
    type.Base<Component>()
        .Fields<&Self::soakTesterContainer, &Self::playInGameContainer, &Self::colorizeBoardBtn, &Self::soakTesterBtn,
                &Self::winRateBtn, &Self::playBtn, &Self::playInGameBtn, &Self::restartPlaymodeBtn,
                &Self::endPlaymodeBtn, &Self::generateLevelsBtn, &Self::strokesHint, &Self::winRate,
                &Self::winRateSession, &Self::byHandSession, &Self::abstractsLevelGenerator>()
        .Methods<&Self::OnWinRate, &Self::OnSoakTest, &Self::OnPlay, &Self::OnPlayInGame, &Self::OnEndPlay,
                 &Self::OnGenerateLevels, &Self::OnPaintBoard, &Self::OnCheck, &Self::OnRestartPlaymode>();
}
DESCRIBED_TYPE(BoardToolBar, "LevelEditor.BoardToolBar")

}
