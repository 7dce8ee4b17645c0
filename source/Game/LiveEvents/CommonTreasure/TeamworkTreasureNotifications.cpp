/*
 * Builds the text of a notification that belongs before the event's end, with the player's first
 * name and the event's translated name.
 */
#include "Game/Notifications/Kinds/BaseLocalNotification.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

class TeamworkTreasureEndNotification final : public EventBeforeEndNotification {
public:
    std::string Message() const override {
        const std::string name = PlayersFirstName();
        const auto texts = Norvex::Services::Translation();
        // Without a name the key gets the suffix "_guest", so each message needs two texts. The
        // name stays {0} and the event's name {1} in both.
        return texts->Translate(GetBaseMessage() + (name.empty() ? "_guest" : ""), name,
                                texts->Translate(eventStringName));
    }
    static void Describe(TypeDescription<TeamworkTreasureEndNotification> type) {
        type.Base<EventBeforeEndNotification>().Fields<&TeamworkTreasureEndNotification::eventStringName>();
    }

private:
    // The text key of the event's name.
    std::string eventStringName;
};
DESCRIBED_TYPE(TeamworkTreasureEndNotification, "Tarrowby.TeamworkTreasureEndNotification")

}
