/*
 * Carries out an expulsion from the question to the next panel. SetToExpel must come first, as the
 * button does nothing without a selected member. The button then sends one ban request, and its
 * answer either leads on through OnXButtonClicked or shows a failure message and leaves the
 * question open for another try.
 */
#include "Game/Teams/Info/ClubExpelBindable.h"

#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Info/ClubInfoBindable.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void ClubExpelBindable::SetToExpel(ClubMember &member) {
    selectedMember = &member;
    nameText->SetText(Services::Translation()->Translate(expelPersonTranslateKey, member.DisplayedName()));
}

void ClubExpelBindable::OnExpelButtonClicked() {
    // The flag stops a second request while the first one is waiting; the answer or Unbind clears
    // it. A leader can't be expelled.
    if (onExpelButtonPressed || !selectedMember || selectedMember->ClubRank() == ClubsSdk::UserRank::Leader)
        return;
    onExpelButtonPressed = true;
    const auto answer = ServiceRef<ClubsServiceWrapper>()->Ban(selectedMember->UserID(), 0);
    answer->Then(Action(this, &ClubExpelBindable::OnExpelled));
    answer->Catch(Delegate(this, &ClubExpelBindable::OnExpelFailed));
}

void ClubExpelBindable::OnExpelled() {
    bannedMember = true;
    onExpelButtonPressed = false;
    // Once unbound, the answer must not move the hub to another panel. The flag is cleared below
    // for that case, or the next use of the X button would act as if a ban had just succeeded.
    if (bind)
        OnXButtonClicked();
    bannedMember = false;
}

void ClubExpelBindable::OnExpelFailed(const std::exception_ptr &error) {
    // An earlier try may have succeeded, and its answer was lost.
    const auto refusal = ClubsSdk::ClubException::In(error);
    if (refusal && refusal->Subtype() == ClubsSdk::SubtypeEnum::UserAlreadyBannedError)
        return OnExpelled();
    onExpelButtonPressed = false;
    if (bind)
        GetComponent<ClubsBindable>()->ShowMessageOperationFailed(1, true);
}

void ClubExpelBindable::OnXButtonClicked() {
    ClubsBindable &hub = *GetComponent<ClubsBindable>();
    if (std::exchange(bannedMember, false)) {
        GetComponent<ClubInfoBindable>()->OnInfoTabClicked();
        hub.SetAnimatorTrigger("Info_Show");
    } else
        hub.SetAnimatorTrigger("MemberInfo_Show");
    hub.SetAnimatorTrigger("Expel_Hide");
}

void ClubExpelBindable::Describe(TypeDescription<ClubExpelBindable> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&ClubExpelBindable::expelPersonTranslateKey, &ClubExpelBindable::nameText>()
        .Methods<&ClubExpelBindable::OnExpelButtonClicked, &ClubExpelBindable::OnXButtonClicked>();
}
DESCRIBED_TYPE(ClubExpelBindable, "Tarrowby.ClubExpelBindable")

}
