#pragma once

#include "Game/Teams/TeamIcons.h"
#include "Game/Teams/Widgets/ClubsWidgets.h"

#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Founds a team from what the player has entered. Every field but nameText may be null.
class CreateClubAction final : public ClubsActionUIWidget {
public:
    std::string ClubIconName{TeamIcons::Default};

    const std::string &ClubName() const { return nameText->Text(); }
    const std::optional<ClubsSdk::Club> &CreatedClub() const { return createdClub; }
    // "private" or "protected"; every other text means public.
    static ClubsSdk::JoinPermissionType GetJoinPermission(std::string_view text);
    void ClubUserSet(const ClubUserWrapper &) override {}

    static void Describe(TypeDescription<CreateClubAction> type);

protected:
    void OnCreated() override;
    Request Run() override;

private:
    ClubsSdk::ClubAttributes Attributes() const;

    Ref<TextField> nameText;
    Ref<TextField> descriptionText;
    Ref<TextField> mottoText;
    Ref<Label> privacyText;
    Ref<Label> requiredLevelText;
    Ref<Label> clubIconText;

    std::optional<ClubsSdk::Club> createdClub;
};

// Founds a team without reporting the outcome. Only for a player without a team.
class CreateClubBehavior final : public Component {
public:
    void OnCreate();
    void OnSelectIcon();

    static void Describe(TypeDescription<CreateClubBehavior> type);

private:
    void Create();
    bool Validate() const;

    Ref<Image> icon;
    Ref<Label> nameText;
    Ref<Label> descriptionText;

    std::string selectedIconId;
};

}
