#include "Game/Levels/LevelView.h"

#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void LevelView::Show(MatchGame::BoardController &board) {
    board.MountBoardView(*boardParent);
    const MatchGame::BoardView &view = board.View();
    fitter->SetBounds({view.WorldCenterPosition(), view.Size() / 2});
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    for (const ScreenOrientation layout : {ScreenOrientation::Portrait, ScreenOrientation::LandscapeLeft}) {
        const auto goals =
            screens->ComponentRegistry().Get<MatchGame::BlockGoalViewSet>(layout, UIComponentRegistryKey::GoalViewSet);
        board.blockGoalViewSets.push_back(goals);
    }
}

void LevelView::Describe(TypeDescription<LevelView> type) {
    type.Base<Component>().Field<&LevelView::boardParent>("boardParent").Field<&LevelView::fitter>("fitter");
}
DESCRIBED_TYPE(LevelView, "Tarrowby.LevelView")

}
