#pragma once

#include "Game/Teams/Widgets/ClubsWidgets.h"

#include "Hostside/Canvas/Dropdown.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

// The widgets that change the settings of the player's team, except for its texts.
namespace Tarrowby {

class SetClubIconAction final : public ClubsActionUIWidget {
public:
    // Sends the icon's name. With updateImage, the picture then shows the team's new icon.
    void SetIconName(const std::string &name, bool updateImage);
    // Null without a picture.
    Sprite *TeamIconSprite() const { return teamIcon ? teamIcon->Sprite() : nullptr; }
    void ClubUserSet(const ClubUserWrapper &user) override;

    static void Describe(TypeDescription<SetClubIconAction> type);

protected:
    Request Run() override;

private:
    void OnChanged(const ClubsSdk::Club &club);

    Ref<Image> teamIcon;

    std::string iconName;
    bool shouldUpdateImage = false;
};

// Lets the player choose between an open and a closed team. The choice is sent only when SubmitVisibility is called.
class ClubPrivacyAction : public ClubsActionUIWidget {
public:
    void SubmitVisibility() { ExecuteAction(); }
    void ClubUserSet(const ClubUserWrapper &user) override;

    static void Describe(TypeDescription<ClubPrivacyAction> type);

protected:
    void OnCreated() override;
    void ShowChoice();
    virtual bool IsPrivate() const = 0;
    // Takes over the team's setting, or private if there is no team.
    virtual void Take(const ClubsSdk::Club *club) = 0;

    Ref<Label> textBox;

private:
    std::string publicTextKey;
    std::string privateTextKey;

    std::string translatedPublicKey;
    std::string translatedPrivateKey;
};

class SetClubJoinPermissionAction final : public ClubPrivacyAction {
public:
    void OnChangeJoinPermissionButtonClicked();

    static void Describe(TypeDescription<SetClubJoinPermissionAction> type);

protected:
    bool IsPrivate() const override { return joinPermission == ClubsSdk::JoinPermissionType::Private; }
    void Take(const ClubsSdk::Club *club) override;
    Request Run() override;

private:
    ClubsSdk::JoinPermissionType joinPermission{};
};

class SetClubVisibilityAction final : public ClubPrivacyAction {
public:
    void OnChangeVisibilityButtonClicked();

    static void Describe(TypeDescription<SetClubVisibilityAction> type);

protected:
    bool IsPrivate() const override { return visibility == ClubsSdk::Visibility::Private; }
    void Take(const ClubsSdk::Club *club) override;
    Request Run() override;

private:
    ClubsSdk::Visibility visibility{};
};

// The level that a player needs for joining.
class SetRequiredLevelAction final : public ClubsActionUIWidget {
public:
    void OnIncreaseButtonClicked();
    void OnDecreaseButtonClicked();
    // Leaves up to three digits of what was typed.
    void OnInputFieldUpdated();
    void OnInputFieldSubmitted();
    void ClubUserSet(const ClubUserWrapper &user) override;

    static void Describe(TypeDescription<SetRequiredLevelAction> type);

protected:
    Request Run() override;

private:
    void ShowLevel();

    Ref<TextField> inputField;

    int32_t cachedMinLevel = 0;
};

class UpdateClubCapacityAction final : public ClubAction {
public:
    void OnTextFieldSubmit(const std::string &) {}
    void ClubUserSet(const ClubUserWrapper &) override { SetStatus(""); }

    static void Describe(TypeDescription<UpdateClubCapacityAction> type);

protected:
    Request Run() override;

private:
    Ref<TextField> id;
    Ref<TextField> capacity;
};

// Gives a member, chosen from one list, the rank chosen from another.
class UpdateClubUserRankAction final : public ClubAction {
public:
    // Fetches the members.
    void OnRefresh();
    void OnChangeUserRankDropDownLabel();
    void OnChangeMemberUserDropDownLabel();
    void OnTextFieldSubmit(const std::string &) {}
    void ClubUserSet(const ClubUserWrapper &) override { SetStatus(""); }

    static void Describe(TypeDescription<UpdateClubUserRankAction> type);

protected:
    void OnCreated() override;
    Request Run() override;

private:
    struct Listed {
        std::string playerId;
        ClubsSdk::MemberUser user;
    };

    void ListMembers(const ClubUserWrapper &user);
    std::string NameOf(const Listed &member) const;

    Ref<Dropdown> members;
    Ref<Label> dropdownMembersLabel;
    Ref<Dropdown> userRanks;
    Ref<Label> dropdownLabel;
    Ref<Button> refreshButton;
    // Only used to find out whether the fonts can show a member's name.
    Ref<Label> dummyText;

    std::vector<Listed> listedMembers;
};

// Steps through the ways to join a team. It only holds the choice, and sends nothing.
class PrivacySelector final : public Component {
public:
    const std::string &SelectedPrivacy() const { return privacyList[selectedIndex]; }
    void OnLeftButton() { Select(selectedIndex + privacyList.size() - 1); }
    void OnRightButton() { Select(selectedIndex + 1); }
    void Refresh();

    static void Describe(TypeDescription<PrivacySelector> type);

protected:
    void OnStart() override { Select(0); }

private:
    void Select(size_t index);

    Ref<Label> privacyText;
    Ref<Button> buttonLeft;
    Ref<Button> buttonRight;

    const std::array<std::string, 3> privacyList{"public", "protected", "private"};
    size_t selectedIndex = 0;
};

}
