#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Teams/Chat/ClubChatItems.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Initializes the team widgets below its object, as entering the map does in the game. All chat messages are the
// player's own, five minutes old.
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
        const std::string said = Norvex::Services::Translation()->Translate("teams_demo_said");
        for (ClubChatMessageItem *message : GetComponentsInChildren<ClubChatMessageItem>())
            message->InitializeFromPlayer({}, PlayerProfileUtil::LocalPlayerId(), said,
                                          Norvex::DateTimeUtil::GetUnixTimeInMilliseconds() - 5 * 60'000);
    }
};
DESCRIBED_TYPE(TeamsDemo, "Tarrowby.TeamsDemo")

}
