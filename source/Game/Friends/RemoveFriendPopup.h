/*
 * Declares the popup that confirms the removal of a friend, and its configuration. Whoever opens
 * it fills in the id and the name beforehand.
 */
#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

struct RemoveFriendPopupConfig : Norvex::PopupConfig {
    RemoveFriendPopupConfig() { type = CanvasViewType::SOCIAL_REMOVE_FRIEND; }
    static void Describe(TypeDescription<RemoveFriendPopupConfig> type);

    // Decides who is removed. If it is empty, the popup removes nobody.
    std::string playerId;
    // Serves the question's text and the event, not the request.
    std::string playerName;
};

// Asks before a friend is removed. Closes without waiting for the backend.
class RemoveFriendPopup final : public BasePopup<RemoveFriendPopupConfig> {
public:
    static constexpr std::string_view REMOVE_FRIEND = "friend_remove_body";

    void OnRemoveButtonClicked();

    static void Describe(TypeDescription<RemoveFriendPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> mainText;
};

}
