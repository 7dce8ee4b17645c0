#pragma once

#include "Game/Player/Records/Teams.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class ClubInfoBindable;
class PlayerIconComponent;
class PlayerNameComponent;

// The row of a member in the list of a team.
class ClubMember final : public Component, public Norvex::IButtonIdOverrider {
public:
    void Initialize(const Teams::TeamMemberUser &member, ClubInfoBindable &panel, const std::string &id,
                    int32_t position);
    void UpdateRole(ClubsSdk::UserRank rank);
    // Marks the row as the player's own.
    void LocalPlayerSetup();
    void OnClicked();

    // The name as the row shows it.
    const std::string &DisplayedName() const { return nameText->Text(); }
    int32_t UnlockedLevel() const { return unlockedLevel; }
    int32_t GoldMedals() const { return goldMedals; }
    ClubsSdk::UserRank ClubRank() const { return clubRank; }
    const std::string &UserID() const { return userID; }
    Hostside::Button *Button() const { return GetComponent<Hostside::Button>(); }
    std::optional<std::string> IdOverride() const override { return Button()->Name() + "_" + userID; }

    static void Describe(TypeDescription<ClubMember> type);

private:
    Ref<PlayerIconComponent> playerIcon;
    Ref<PlayerNameComponent> playerName;
    Ref<Label> nameText;
    Ref<Label> rankText;
    Ref<Label> levelText;
    Ref<Label> roleText;
    Ref<Image> memberBgImg;
    Ref<Image> memberMeBgImg;

    Ref<ClubInfoBindable> clubInfoBindable;
    int32_t index = 0;
    int32_t unlockedLevel = 0;
    int32_t goldMedals = 0;
    ClubsSdk::UserRank clubRank{};
    std::string userID;
};

// A number that the member's own device has told the team; 0 if it is missing.
int32_t MemberNumber(const Teams::TeamMemberUser &member, std::string_view key);

}
