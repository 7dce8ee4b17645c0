#pragma once

#include "Game/Teams/Info/ClubMember.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Tarrowby {

// Asks whether to expel a member, who then can't come back.
class ClubExpelBindable final : public Norvex::AbstractBindableComponent {
public:
    void SetToExpel(ClubMember &member);
    void OnExpelButtonClicked();
    // Returns to the member's panel, or to the team after an expulsion.
    void OnXButtonClicked();

    void Bind() override { bind = true; }
    void Unbind() override { bind = bannedMember = onExpelButtonPressed = false; }

    static void Describe(TypeDescription<ClubExpelBindable> type);

private:
    void OnExpelled();
    void OnExpelFailed(const std::exception_ptr &error);

    std::string expelPersonTranslateKey = "clubs_expel_desc";
    Ref<Label> nameText;

    Ref<ClubMember> selectedMember;
    bool bannedMember = false;
    bool onExpelButtonPressed = false;
    bool bind = false;
};

}
