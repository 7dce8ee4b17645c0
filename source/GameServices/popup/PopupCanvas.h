#pragma once

#include "Hostside/Canvas/Canvas.h"

namespace gs::popup {

// Adds a canvas for a popup that the server describes: over the game, but below the game's own messages and rewards.
// The canvas has its own sorting layer for that, and is drawn by the main camera, as those messages are.
class PopupCanvas final : public Component {
public:
    static constexpr std::string_view SORTING_LAYER = "Server_Popups";

    // Whether the back key was pressed for this popup; if so, nobody else gets the key. Whatever the game has opened
    // over the popup comes first.
    bool TakeBackKey() const;

    static void Describe(TypeDescription<PopupCanvas> type);

protected:
    void OnAttached() override;
    void OnEnabled() override { OnLateUpdate(); }

private:
    // Updates the camera, as a new scene has another main camera.
    void OnLateUpdate() override;
};

}
