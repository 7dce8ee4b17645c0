#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/UI/BasePopup.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

struct InviteFlowWelcomePopupConfig : PlainPopupConfig<CanvasViewType::INVITE_FLOW_WELCOME_POPUP> {
    // Whether there are rewards for inviting, and the player's age allows it.
    bool Valid() const override;
    static void Describe(TypeDescription<InviteFlowWelcomePopupConfig> type);
};
struct InviteFlowInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::INVITE_FLOW_INFO_POPUP> {
    explicit InviteFlowInfoPopupConfig(int32_t inviteFulfillmentLevel = 0)
        : InviteFulfillmentLevel(inviteFulfillmentLevel) {}
    static void Describe(TypeDescription<InviteFlowInfoPopupConfig> type);

    int32_t InviteFulfillmentLevel;
};
using InviteFlowInviteSentPopupConfig = PlainEventPopupConfig<CanvasViewType::INVITE_FLOW_INVITE_SENT_POPUP>;
using InviteFlowInviteReceivedPopupConfig = PlainEventPopupConfig<CanvasViewType::INVITE_FLOW_INVITE_RECEIVED_POPUP>;

// The base class of popups whose main button leads to the page with the player's friends.
template <typename TConfig>
class PopupBeforeFriends : public BasePopup<TConfig> {
public:
    void Affirmative() override;

    static void Describe(TypeDescription<PopupBeforeFriends> type) { type.template Base<BasePopup<TConfig>>(); }
};

// Suggests to the player that he invites friends.
class InviteFlowWelcomePopup final : public PopupBeforeFriends<InviteFlowWelcomePopupConfig> {
public:
    static constexpr std::string_view IF_DISCLAIMER = "if_disclaimer";

    static void Describe(TypeDescription<InviteFlowWelcomePopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> inviteReqText;
};

// Explains how inviting works.
class InviteFlowInfoPopup final : public BasePopup<InviteFlowInfoPopupConfig> {
public:
    static constexpr std::string_view INFO_BULLET = "if_InfoBullet2";

    static void Describe(TypeDescription<InviteFlowInfoPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> inviteReqText;
};

class InviteFlowInviteSentPopup final : public BasePopup<InviteFlowInviteSentPopupConfig> {
public:
    static void Describe(TypeDescription<InviteFlowInviteSentPopup> type);
};

// Tells the player that an invited friend has reached the required level.
class InviteFlowInviteReceivedPopup final : public PopupBeforeFriends<InviteFlowInviteReceivedPopupConfig> {
public:
    static void Describe(TypeDescription<InviteFlowInviteReceivedPopup> type);

protected:
    bool Setup() override;
};

}
