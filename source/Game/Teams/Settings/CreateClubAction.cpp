/*
 * Creates clubs in two ways. CreateClubAction gathers the full set of attributes from its fields
 * and sends them as a widget action, keeping the new club in createdClub. CreateClubBehavior sends
 * only a name, a description and an icon, and first checks the name and then asks the service
 * whether the player already has a club.
 */
#include "Game/Teams/Settings/CreateClubAction.h"

#include "Game/Teams/ClubsBindable.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using ClubsSdk::JoinPermissionType;

void CreateClubAction::OnCreated() {
    ClubsActionUIWidget::OnCreated();
    if (clubIconText)
        clubIconText->SetText(TeamIcons::Default);
}

// The comparison is exact and has no failure case: "private" and "protected" give their own
// permissions, and other text, such as "Private" or an empty string, gives Public.
JoinPermissionType CreateClubAction::GetJoinPermission(std::string_view text) {
    if (text == "private")
        return JoinPermissionType::Private;
    return text == "protected" ? JoinPermissionType::Protected : JoinPermissionType::Public;
}

ClubsSdk::ClubAttributes CreateClubAction::Attributes() const {
    const int32_t level = requiredLevelText ? Convert<int32_t>(requiredLevelText->Text()) : 0;
    // Widgets may leave fields out: a missing text becomes empty, a missing privacy becomes Public
    // and a missing icon falls back to ClubIconName. The level is stored under MinLevelKey, the
    // key from which SetRequiredLevelAction reads it back.
    return ClubsSdk::ClubAttributesArgsBuilder::Create(ClubName())
        .Description(descriptionText ? descriptionText->Text() : "")
        .Motto(mottoText ? mottoText->Text() : "")
        .JoinPermission(privacyText ? GetJoinPermission(privacyText->Text()) : JoinPermissionType::Public)
        .Data(Dictionary{{ClubsServiceWrapper::MinLevelKey, level}})
        .Image(clubIconText ? clubIconText->Text() : ClubIconName)
        .Language(ClubsBindable::GetDeviceLanguage())
        .Build();
}

ServiceAction::Request CreateClubAction::Run() {
    const ClubsSdk::ClubAttributes attributes = Attributes();
    SetStatus("Creating...");
    const Delegate<void(const ClubsSdk::Club &)> onCreated(this, [this](const ClubsSdk::Club &club) {
        createdClub = club;
        SetStatus("Create Successful");
    });
    return ClubsServiceWrapper().Create(attributes)->Then(onCreated);
}

void CreateClubBehavior::OnSelectIcon() { Norvex::ServiceRef<ClubsServiceWrapper>()->CurrentClubUser(); }

void CreateClubBehavior::OnCreate() {
    if (!Validate())
        return;
    // A player who already has a club gets no request and no message.
    const Delegate<void(const ClubUserWrapper &)> ifTeamless(this, [this](const ClubUserWrapper &user) {
        if (!user.CurrentClub)
            Create();
    });
    const auto user = Norvex::ServiceRef<ClubsServiceWrapper>()->CurrentClubUser();
    user->Then(ifTeamless);
    // The service doesn't know a player who never had to do with a team. He may create one, too.
    user->Catch({this, [this](const std::exception_ptr &error) {
                     // Other errors create nothing, as they don't tell whether the player has a
                     // club.
                     const auto refusal = ClubsSdk::ClubException::In(error);
                     if (refusal && refusal->Subtype() == ClubsSdk::SubtypeEnum::UserNotFoundError)
                         Create();
                 }});
}

// Relies on Validate having found nameText. The name is sent as typed, so spaces around it are
// kept.
void CreateClubBehavior::Create() {
    Norvex::ServiceRef<ClubsServiceWrapper>()->Create(ClubsSdk::ClubAttributesArgsBuilder::Create(nameText->Text())
                                                          .Description(descriptionText ? descriptionText->Text() : "")
                                                          .Image(selectedIconId)
                                                          .Build());
}

// Trimming is only for the check: a name of three spaces is refused, just like an empty one.
bool CreateClubBehavior::Validate() const { return nameText && !Trim(nameText->Text()).empty(); }

void CreateClubAction::Describe(TypeDescription<CreateClubAction> type) {
    type.Base<ClubsActionUIWidget>()
        .Fields<&CreateClubAction::nameText, &CreateClubAction::descriptionText, &CreateClubAction::mottoText,
                &CreateClubAction::privacyText, &CreateClubAction::requiredLevelText,
                &CreateClubAction::clubIconText>();
}
void CreateClubBehavior::Describe(TypeDescription<CreateClubBehavior> type) {
    type.Base<Component>()
        .Fields<&CreateClubBehavior::icon, &CreateClubBehavior::nameText, &CreateClubBehavior::descriptionText>()
        .Methods<&CreateClubBehavior::OnCreate, &CreateClubBehavior::OnSelectIcon>();
}
DESCRIBED_TYPE(CreateClubAction, "Tarrowby.CreateClubAction")
DESCRIBED_TYPE(CreateClubBehavior, "Tarrowby.CreateClubBehavior")

}
