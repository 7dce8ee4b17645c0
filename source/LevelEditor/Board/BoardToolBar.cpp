#include "LevelEditor/Board/BoardToolBar.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/LevelWinRate.h"
#include "LevelEditor/Generators/AbstractsLevelGenerator.h"
#include "LevelEditor/Inspectors/SubInspectorContainer.h"
#include "LevelEditor/Soak/SoakTesterController.h"

namespace LevelEditor {

using MatchGame::AbstractLevelDefinition;

void BoardToolBar::OnWinRate() {
    if (!dynamic_cast<const AbstractLevelDefinition *>(inspector->assetToEdit.Get()))
        return void(inspector->editorConfig->ShowNotifyAutohide("Only a level can be won"));
    if (inspector->TellOfProblems())
        return;
    inspector->SyncDefinitions().ShowNotification(*inspector->editorConfig);
    try {
        winRate->Begin(std::make_shared<PlayedCopy>(*inspector->FileOfAsset()));
    } catch (const std::exception &error) {
        inspector->TellProblem("The level can't be played", error);
    }
}

void BoardToolBar::EndWinRate() { winRate->End(); }

void BoardToolBar::OnSoakTest() {
    inspector->SyncDefinitions().ShowNotification(*inspector->editorConfig);
    const Ref<SoakTesterDefinition> session = ContentLoader::Current().Load<SoakTesterDefinition>(winRateSession);
    auto *const tester = dynamic_cast<SoakTesterController *>(
        soakTesterContainer->ShowAssetInspector(*session, "Soak test", {}, true, true, nullptr, {true}));
    if (tester)
        tester->InjectLevels({inspector->assetPath()});
}

void BoardToolBar::OnGenerateLevels() {
    const auto *const level = dynamic_cast<const AbstractLevelDefinition *>(inspector->GetMainAsset().Get());
    if (!level) {
        Norvex::Services::GetLogger<BoardInspectorController>().Error(
            "Tried to generate levels but LevelDefinition was null.");
        return;
    }
    // They are copies of its file.
    if (!inspector->Dirty() || inspector->OnSave())
        abstractsLevelGenerator->GenerateLevels(*level);
}

bool BoardToolBar::IsAtWork() const { return abstractsLevelGenerator && abstractsLevelGenerator->IsAtWork(); }

void BoardToolBar::ShowPlayButtons(bool isPlaying) {
    restartPlaymodeBtn->SetActive(isPlaying);
    soakTesterBtn->SetActive(!isPlaying);
    winRateBtn->SetActive(!isPlaying);
    if (colorizeBoardBtn)
        colorizeBoardBtn->SetActive(!isPlaying);
    if (generateLevelsBtn)
        generateLevelsBtn->SetActive(!isPlaying &&
                                     AbstractsLevelGenerator::IsAbstractsRelated(inspector->assetToEdit.Get()));
}

void BoardToolBar::Describe(TypeDescription<BoardToolBar> type) {
    using Self = BoardToolBar;
    type.Base<Component>()
        .Fields<&Self::soakTesterContainer, &Self::colorizeBoardBtn, &Self::soakTesterBtn, &Self::winRateBtn,
                &Self::restartPlaymodeBtn, &Self::generateLevelsBtn, &Self::winRate, &Self::winRateSession,
                &Self::abstractsLevelGenerator>()
        .Method<&Self::OnWinRate>("OnWinRate")
        .Method<&Self::OnSoakTest>("OnSoakTest")
        .Method<&Self::OnGenerateLevels>("OnGenerateLevels");
}
DESCRIBED_TYPE(BoardToolBar, "LevelEditor.BoardToolBar")

}
