#pragma once

#include "Hostside/Canvas/Canvas.h"

namespace gs::popup {

// Brings a canvas for a popup that the server describes: over the game, but below the game's own messages and rewards.
// It has a sorting layer for that, and shows through the main camera as these do.
class PopupCanvas final : public Component {
public:
    static constexpr std::string_view SORTING_LAYER = "Server_Popups";

    // Whether the key for going back went down for it: then nobody else sees that. What the game has opened over it
    // comes first.
    bool TakeBackKey() const;

    static void Describe(TypeDescription<PopupCanvas> type);

protected:
    void OnAttached() override;
    void OnEnabled() override { OnLateUpdate(); }

private:
    // The main camera is another one after the scene has changed.
    void OnLateUpdate() override;
};

}
