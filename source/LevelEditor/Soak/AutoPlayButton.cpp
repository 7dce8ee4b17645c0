/*
 * Lets the workbench start automatic play in the running game. A press looks for a level view on
 * the current stage and asks the level manager whether a level is being played; if so, the first
 * view gets the call, otherwise a notice appears.
 */
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"
#include "Game/Hud/LevelCanvasView.h"
#include "Hostside/Scene/Stage.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace LevelEditor {

// A button in the workbench, beside the running game. The game's level plays itself until the button is pressed again.
class AutoPlayButton final : public Component {
public:
    void Press() {
        const auto levels = Stage::Current().FindComponents<Tarrowby::LevelCanvasView>();
        // The order matters: the level manager is only asked once a game context and a view exist,
        // and front() below needs a list that isn't empty.
        const bool isPlaying =
            Norvex::RootProjectContext::Instance() && !levels.empty() &&
            Norvex::ServiceRef<MatchGame::ILevelManager>()->LevelStatus() == MatchGame::LevelState::PLAYING;
        if (isPlaying)
            levels.front()->AutoPlay();
        else
            PexlarConfig::Instance()->ShowNotifyAutohide("Open a level in the game first");
    }

    static void Describe(TypeDescription<AutoPlayButton> type) {
        type.Base<Component>().Methods<&AutoPlayButton::Press>();
    }
};
DESCRIBED_TYPE(AutoPlayButton, "LevelEditor.AutoPlayButton")

}
