#include "Game/Events/HudEvents.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// In place of the player's pet beside the board: it has come in as soon as the level is there.
class NoGameboardAvatar final : public Component {
public:
    static void Describe(TypeDescription<NoGameboardAvatar> type) { type.Base<Component>(); }

protected:
    void OnCreated() override {
        Norvex::Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this,
                                                                                 &NoGameboardAvatar::OnLevelLoaded);
    }

private:
    void OnLevelLoaded() { Norvex::Services::Event()->Dispatch<GameboardUIAvatarEntranceComplete>(); }
};
DESCRIBED_TYPE(NoGameboardAvatar, "Tarrowby.NoGameboardAvatar")

}
