#pragma once

#include "Game/Profile/PlayerWidget.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows a player's name. If the label's fonts can't write it, shows a name made of the player's id.
class PlayerNameComponent final : public PlayerWidget {
public:
    static constexpr std::string_view ME_KEY = "airship_race_self";

    // Shows the player's name. For other players it is made of the id until their profile has come.
    void SetupWithPlayerId(const std::string &playerId) override;
    // Shows one of the bots that come with the game.
    void SetupWithBotProfileId(int32_t botProfileId);
    // Shows the NamePrefix, followed by the name.
    void SetupWithName(const std::string &newName);
    void SetupWithText(std::string_view text) override;
    void ResetName() { SetupWithEmptyPlayer(); }
    void SetVisible(bool isVisible) override;

    // Whether the player of this device is shown as "You" while he has no name.
    bool UseEmptyLocalPlayerNameOverride() const { return useEmptyLocalPlayerNameOverride; }
    void SetUseEmptyLocalPlayerNameOverride(bool does) { useEmptyLocalPlayerNameOverride = does; }
    const std::string &NamePrefix() const { return namePrefix; }
    void SetNamePrefix(std::string prefix) { namePrefix = std::move(prefix); }

    static void Describe(TypeDescription<PlayerNameComponent> type);

private:
    void Reset() override;
    void Show(const PlayerPtr &player) override;

    Ref<Label> playerName;

    bool useEmptyLocalPlayerNameOverride = true;
    std::string namePrefix;
};

}
