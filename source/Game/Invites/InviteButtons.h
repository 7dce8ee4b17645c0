#pragma once

#include "Engine/Social/FacebookSdk.h"
#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Canvas/PointerEvent.h"

namespace Tarrowby {

// Opens the social network's dialog for inviting friends who don't play yet, one at a time.
class InviteButton : public Norvex::CoreBehaviour, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    // Invites whomever the player picks in the dialog.
    static Norvex::IFacebookSdk::Request Invitation();

    static void Describe(TypeDescription<InviteButton> type);

protected:
    virtual bool CanShowButton() const { return true; }
    // True while the player is logged in to the social network.
    virtual bool CanClickButton() const;

    void OnCreated() override;

private:
    void OnAnswer(const std::string &rawResult);

    bool alreadyClicked = false;
};

// The button on the map, which only the web has. Needs no login.
class MapInviteButton final : public InviteButton {
public:
    static void Describe(TypeDescription<MapInviteButton> type);

private:
    bool CanShowButton() const override;
    bool CanClickButton() const override;
};

}
