#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Teams/ClubsActions.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Lets the controls below its object begin. In the game the teams wait for the map.
class TeamsDemo final : public Component {
public:
    static void Describe(TypeDescription<TeamsDemo> type) { type.Base<Component>(); }

private:
    void OnStart() override { StartRoutine(Begin()); }
    Routine Begin() {
        co_await WaitUntil([] { return PlayerProfileUtil::IsSignedIn(); });
        Norvex::ServiceRef<ClubsServiceWrapper>()->ErrorGetUserTooEarly = false;
        for (ClubsUserSet *users : GetComponentsInChildren<ClubsUserSet>())
            users->Initialize();
    }
};
DESCRIBED_TYPE(TeamsDemo, "Tarrowby.TeamsDemo")

}
