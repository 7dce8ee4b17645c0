/*
 * Changes the settings of the player's club, with a widget for each setting. In the icon, privacy
 * and level widgets, ClubUserSet copies the loaded club's value into a field, the player's input
 * alters that local copy, and Run sends it. The rank widget fetches the members itself and
 * translates positions in its dropdowns back into players and ranks, so its lists and the dropdown
 * options must keep the same order.
 */
#include "Game/Teams/Settings/ClubSettingsActions.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Teams/ClubsNameUtil.h"
#include "Game/Teams/TeamIcons.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;
using ClubsSdk::Club;
using ClubsSdk::JoinPermissionType;
using ClubsSdk::UserRank;
using ClubsSdk::Visibility;

static std::string StatusOfClub(const ClubUserWrapper &user) {
    return user.CurrentClub ? user.CurrentClub->Name : "No Club";
}

// --- The icon ---

void SetClubIconAction::SetIconName(const std::string &name, bool updateImage) {
    // Both fields must be set before ExecuteAction, because Run takes no arguments: it sends
    // iconName, and OnChanged looks at the flag once the reply is there.
    shouldUpdateImage = updateImage;
    iconName = name;
    ExecuteAction();
}

void SetClubIconAction::ClubUserSet(const ClubUserWrapper &user) {
    SetStatus(StatusOfClub(user));
    const std::string image = user.CurrentClub ? user.CurrentClub->Image : "";
    // Having no club ends here too, since its image counts as empty. The status set above is then
    // replaced, and iconName keeps its former value.
    if (image.empty())
        return SetStatus("No set image.");
    iconName = image;
    SetStatus("Current Img : " + image);
}

ServiceAction::Request SetClubIconAction::Run() {
    SetStatus("Updating...");
    return ClubsServiceWrapper()
        .ChangeImage(iconName)
        ->Then(Delegate(this, &SetClubIconAction::OnChanged))
        ->Catch({this, [this](const std::exception_ptr &error) { SetStatus("Error : " + MessageOf(error)); }});
}

void SetClubIconAction::OnChanged(const Club &club) {
    SetStatus("Set Image to : " + iconName);
    // The picture is taken from the club in the reply, not from iconName, so it shows what the
    // service has stored.
    if (shouldUpdateImage)
        TeamIcons::Show(teamIcon, club.Image, false);
}

// --- Who may join, and who sees the team ---

void ClubPrivacyAction::OnCreated() {
    ClubsActionUIWidget::OnCreated();
    // The translations are looked up once and kept. This has to happen before ShowChoice, which
    // would otherwise write empty text into the box.
    translatedPrivateKey = Services::Translation()->Translate(privateTextKey);
    translatedPublicKey = Services::Translation()->Translate(publicTextKey);
    ShowChoice();
}

void ClubPrivacyAction::ClubUserSet(const ClubUserWrapper &user) {
    SetStatus(StatusOfClub(user));
    // Take gets a pointer into user, or null without a club. It copies the setting out and doesn't
    // keep the pointer. ShowChoice must follow, as it reads the copied setting through IsPrivate.
    Take(user.CurrentClub ? &*user.CurrentClub : nullptr);
    ShowChoice();
}

// There are just two texts, so whatever isn't private is shown as public. A club with the
// Protected join permission therefore shows the public text.
void ClubPrivacyAction::ShowChoice() {
    if (textBox)
        textBox->SetText(IsPrivate() ? translatedPrivateKey : translatedPublicKey);
}

void SetClubJoinPermissionAction::Take(const Club *club) {
    joinPermission = club ? club->JoinPermission : JoinPermissionType::Private;
}

void SetClubJoinPermissionAction::OnChangeJoinPermissionButtonClicked() {
    // Switches between two of the three permissions. A Protected club becomes Private on the first
    // click and Public on the second, and further clicks don't lead back to Protected.
    joinPermission = IsPrivate() ? JoinPermissionType::Public : JoinPermissionType::Private;
    ShowChoice();
}

ServiceAction::Request SetClubJoinPermissionAction::Run() {
    // The name is copied before sending, so the status reports what was sent even if the player
    // clicks again before the reply.
    const std::string sent = Foundation::NameOf(joinPermission);
    return ClubsServiceWrapper().ChangeJoinPermission(joinPermission)->Then(Action(this, [this, sent] {
        SetStatus("Set joinPermission to : " + sent);
    }));
}

void SetClubVisibilityAction::Take(const Club *club) { visibility = club ? club->Visibility : Visibility::Private; }

void SetClubVisibilityAction::OnChangeVisibilityButtonClicked() {
    // Only the local choice and its text change here. The service learns of it when
    // SubmitVisibility runs the action.
    visibility = IsPrivate() ? Visibility::Public : Visibility::Private;
    ShowChoice();
}

ServiceAction::Request SetClubVisibilityAction::Run() {
    const std::string sent = Foundation::NameOf(visibility);
    return ClubsServiceWrapper().ChangeVisibility(visibility)->Then(Action(this, [this, sent] {
        SetStatus("Set Visibility to : " + sent);
    }));
}

// --- The required level ---

void SetRequiredLevelAction::ClubUserSet(const ClubUserWrapper &user) {
    SetStatus(StatusOfClub(user));
    // Without a club or its data, the level and the field stay as they are, rather than falling
    // back to 0.
    if (!user.CurrentClub || user.CurrentClub->Data.IsNull())
        return;
    // A dictionary that yields no level counts as 0, meaning that none is required. Data of
    // another kind leaves the cached level alone.
    if (const Value &data = user.CurrentClub->Data; data.IsDictionary())
        cachedMinLevel = Lenient<int32_t>(data.AsDictionary(), ClubsServiceWrapper::MinLevelKey).value_or(0);
    ShowLevel();
}

void SetRequiredLevelAction::OnIncreaseButtonClicked() {
    // With a maximum of 30, a click at 29 gives 30 and the next one does nothing. A level already
    // above the maximum isn't raised further either.
    if (cachedMinLevel >= Config().maxClubMinLevel)
        return;
    ++cachedMinLevel;
    ShowLevel();
}

void SetRequiredLevelAction::OnDecreaseButtonClicked() {
    if (cachedMinLevel <= 0)
        return;
    --cachedMinLevel;
    ShowLevel();
}

void SetRequiredLevelAction::ShowLevel() {
    if (inputField)
        inputField->SetTextWithoutNotify(ToText(cachedMinLevel));
}

// Typing "1a2345" leaves "12345" after the filter and "123" after the cut. The level itself
// doesn't change until the input is submitted, so an update alone doesn't affect what Run sends.
void SetRequiredLevelAction::OnInputFieldUpdated() {
    std::string digits = inputField->Text();
    std::erase_if(digits, [](char character) { return character < '0' || character > '9'; });
    // Writing without notification keeps this correction from triggering another update of the
    // same field.
    inputField->SetTextWithoutNotify(digits.substr(0, 3));
}

void SetRequiredLevelAction::OnInputFieldSubmitted() {
    // An empty field means no required level.
    cachedMinLevel = TryConvert<int32_t>(inputField->Text()).value_or(0);
}

ServiceAction::Request SetRequiredLevelAction::Run() {
    // A typed level can be as high as 999, so the configured maximum is applied here: with a
    // maximum of 50, 999 is sent as 50. The lowered value is stored, and the buttons go on from
    // it.
    cachedMinLevel = std::min(cachedMinLevel, Config().maxClubMinLevel);
    return ClubsServiceWrapper().ChangeClubMinLevel(cachedMinLevel)->Then(Action(this, [this, level = cachedMinLevel] {
        SetStatus(Format("Set Min Level to : {0}", level));
    }));
}

// --- The capacity ---

ServiceAction::Request UpdateClubCapacityAction::Run() {
    // The capacity goes out as the text in the field, with no conversion or range check on this
    // side. The copy lets the status name the sent value even if the field has changed since.
    const std::string sent = capacity->Text();
    return ClubsServiceWrapper().ChangeClubCapacity(sent)->Then(
        Action(this, [this, sent] { SetStatus("Updated to " + sent); }));
}

// --- A member's rank ---

static constexpr std::array allRanks{UserRank::Leader, UserRank::SuperAdmin, UserRank::Admin,
                                     UserRank::Member, UserRank::NonMember,  UserRank::Other};

void UpdateClubUserRankAction::OnCreated() {
    ClubAction::OnCreated();
    if (refreshButton)
        refreshButton->Clicked.Add(Delegate(this, &UpdateClubUserRankAction::OnRefresh));
    if (userRanks) {
        // The options are rebuilt in the order of allRanks, because Run and the label use the
        // dropdown's value as an index into that array. Reordering one without the other would
        // assign wrong ranks.
        userRanks->ClearOptions();
        std::vector<std::string> names;
        for (const UserRank rank : allRanks)
            names.push_back(Foundation::NameOf(rank));
        userRanks->AddOptions(names);
    }
    OnChangeUserRankDropDownLabel();
}

void UpdateClubUserRankAction::OnRefresh() {
    ClubsServiceWrapper()
        .GetUser()
        ->Then(Delegate(this, &UpdateClubUserRankAction::ListMembers))
        ->Catch(
            {this, [this](const std::exception_ptr &error) { SetStatus(ClubServiceStrings::OfMissingUser(error)); }});
}

void UpdateClubUserRankAction::ListMembers(const ClubUserWrapper &user) {
    // Leaves before anything is cleared, so the members listed earlier stay, together with their
    // options.
    if (!user.CurrentClub)
        return SetStatus(ClubServiceStrings::USER_NOT_IN_CLUB());
    SetStatus("Loaded");
    listedMembers.clear();
    std::vector<std::string> names;
    for (const auto &[playerId, member] : user.CurrentClub->Users) {
        // Members without a stored name are skipped in both lists. If the second of three has
        // none, option 1 stands for the third member, which is why positions refer to
        // listedMembers and not to the club's Users.
        if (!member.Data || !member.Data.Has(ClubsServiceWrapper::NameKey))
            continue;
        listedMembers.push_back({playerId, member});
        names.push_back(NameOf(listedMembers.back()));
    }
    if (members) {
        members->ClearOptions();
        members->AddOptions(names);
    }
    // Comes last, since the label is looked up in the new list by the dropdown's current value.
    OnChangeMemberUserDropDownLabel();
}

std::string UpdateClubUserRankAction::NameOf(const Listed &member) const {
    // A name that can't be converted becomes empty. The player's id is passed along with it.
    const std::string name =
        TryConvert<std::string>(member.user.Data[ClubsServiceWrapper::NameKey]).value_or(std::string());
    return ClubsNameUtil::SetPlayerName(dummyText.Get(), name, member.playerId);
}

void UpdateClubUserRankAction::OnChangeUserRankDropDownLabel() {
    if (!userRanks || !dropdownLabel)
        return;
    // The cast turns a negative value into a huge one, so the single comparison with the size
    // catches -1 as well as a position past the end. Both show "none".
    const auto chosen = size_t(userRanks->Value());
    dropdownLabel->SetText(chosen < allRanks.size() ? Foundation::NameOf(allRanks[chosen]) : "none");
}

void UpdateClubUserRankAction::OnChangeMemberUserDropDownLabel() {
    if (!members || !dropdownMembersLabel)
        return;
    const auto chosen = size_t(members->Value());
    dropdownMembersLabel->SetText(chosen < listedMembers.size() ? NameOf(listedMembers[chosen]) : "none");
}

ServiceAction::Request UpdateClubUserRankAction::Run() {
    const auto rankChosen = size_t(userRanks->Value()), memberChosen = size_t(members->Value());
    // Returns no request when either choice is out of range. Before the first successful refresh
    // listedMembers is empty, so no member position passes.
    if (rankChosen >= allRanks.size() || memberChosen >= listedMembers.size())
        return nullptr;
    const UserRank rank = allRanks[rankChosen];
    return ClubsServiceWrapper()
        .UpdateUserRank(listedMembers[memberChosen].playerId, rank)
        ->Then(Action(this, [this, rank] { SetStatus("Updated User Rank to " + Foundation::NameOf(rank)); }));
}

// --- Privacy selector ---

void PrivacySelector::Select(size_t index) {
    // Wraps around at both ends. From index 0, the left button passes 0 + 3 - 1 = 2, and from
    // index 2 the right button passes 3, which becomes 0. Adding the size first keeps the unsigned
    // index from going below zero.
    selectedIndex = index % privacyList.size();
    Refresh();
}

void PrivacySelector::Refresh() {
    // Only the label is translated. SelectedPrivacy keeps returning the untranslated word.
    if (privacyText)
        privacyText->SetText(Services::Translation()->Translate(SelectedPrivacy()));
}

void SetClubIconAction::Describe(TypeDescription<SetClubIconAction> type) {
    type.Base<ClubsActionUIWidget>().Fields<&SetClubIconAction::teamIcon>();
}
// The inherited textBox isn't listed here, because the two derived widgets each describe it under
// a name of their own.
void ClubPrivacyAction::Describe(TypeDescription<ClubPrivacyAction> type) {
    type.Base<ClubsActionUIWidget>()
        .Fields<&ClubPrivacyAction::publicTextKey, &ClubPrivacyAction::privateTextKey>()
        .Methods<&ClubPrivacyAction::SubmitVisibility>();
}
void SetClubJoinPermissionAction::Describe(TypeDescription<SetClubJoinPermissionAction> type) {
    using Self = SetClubJoinPermissionAction;
    type.Base<ClubPrivacyAction>()
        .Field<&Self::textBox>("joinPermissionTextBox")
        .Methods<&Self::OnChangeJoinPermissionButtonClicked>();
}
void SetClubVisibilityAction::Describe(TypeDescription<SetClubVisibilityAction> type) {
    using Self = SetClubVisibilityAction;
    type.Base<ClubPrivacyAction>()
        .Field<&Self::textBox>("visibilityTextBox")
        .Methods<&Self::OnChangeVisibilityButtonClicked>();
}
void SetRequiredLevelAction::Describe(TypeDescription<SetRequiredLevelAction> type) {
    using Self = SetRequiredLevelAction;
    type.Base<ClubsActionUIWidget>()
        .Fields<&Self::inputField>()
        .Methods<&Self::OnIncreaseButtonClicked, &Self::OnDecreaseButtonClicked, &Self::OnInputFieldUpdated,
                 &Self::OnInputFieldSubmitted>();
}
void UpdateClubCapacityAction::Describe(TypeDescription<UpdateClubCapacityAction> type) {
    using Self = UpdateClubCapacityAction;
    type.Base<ClubAction>().Fields<&Self::id, &Self::capacity>().Methods<&Self::OnTextFieldSubmit>();
}
void UpdateClubUserRankAction::Describe(TypeDescription<UpdateClubUserRankAction> type) {
    using Self = UpdateClubUserRankAction;
    type.Base<ClubAction>()
        .Fields<&Self::members, &Self::dropdownMembersLabel, &Self::userRanks, &Self::dropdownLabel,
                &Self::refreshButton, &Self::dummyText>()
        .Methods<&Self::OnRefresh, &Self::OnChangeUserRankDropDownLabel, &Self::OnChangeMemberUserDropDownLabel,
                 &Self::OnTextFieldSubmit>();
}
void PrivacySelector::Describe(TypeDescription<PrivacySelector> type) {
    type.Base<Component>()
        .Fields<&PrivacySelector::privacyText, &PrivacySelector::buttonLeft, &PrivacySelector::buttonRight>()
        .Methods<&PrivacySelector::OnLeftButton, &PrivacySelector::OnRightButton>();
}
DESCRIBED_TYPE(SetClubIconAction, "Tarrowby.SetClubIconAction")
DESCRIBED_TYPE(ClubPrivacyAction, "Tarrowby.ClubPrivacyAction")
DESCRIBED_TYPE(SetClubJoinPermissionAction, "Tarrowby.SetClubJoinPermissionAction")
DESCRIBED_TYPE(SetClubVisibilityAction, "Tarrowby.SetClubVisibilityAction")
DESCRIBED_TYPE(SetRequiredLevelAction, "Tarrowby.SetRequiredLevelAction")
DESCRIBED_TYPE(UpdateClubCapacityAction, "Tarrowby.UpdateClubCapacityAction")
DESCRIBED_TYPE(UpdateClubUserRankAction, "Tarrowby.UpdateClubUserRankAction")
DESCRIBED_TYPE(PrivacySelector, "Tarrowby.PrivacySelector")

}
