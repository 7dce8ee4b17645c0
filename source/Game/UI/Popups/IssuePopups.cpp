/*
 * Shows a title and a message that explain a problem. The template's Setup fills both labels; the
 * title key is the same for each derived popup, and the message key comes from its MessageKey
 * override.
 */
#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The base of popups that tell the player why something doesn't work, such as a missing connection.
template <typename TConfig>
class IssuePopup : public BasePopup<TConfig> {
public:
    static void Describe(TypeDescription<IssuePopup> type) {
        // The base depends on TConfig, so the compiler needs the word "template" before these
        // member calls.
        type.template Base<BasePopup<TConfig>>()
            .template Field<&IssuePopup::titleText>("titleText")
            .template Field<&IssuePopup::contentText>("contentText");
    }

protected:
    virtual std::string_view MessageKey() const = 0;

    bool Setup() override {
        LabelTextUtility::SetKey(titleText, "lapsed_user_header_no_connection");
        // This virtual call reaches the derived class because Setup runs on the finished object,
        // not in a constructor.
        LabelTextUtility::SetKey(contentText, MessageKey());
        return true;
    }

private:
    Ref<Label> titleText;
    Ref<Label> contentText;
};

class ClockIssuePopup final : public IssuePopup<ClockIssuePopupConfig> {
public:
    static void Describe(TypeDescription<ClockIssuePopup> type) { type.Base<IssuePopup>(); }

protected:
    std::string_view MessageKey() const override { return "clock_error"; }
};

class ConnectionIssuePopup final : public IssuePopup<ConnectionIssuePopupConfig> {
public:
    static void Describe(TypeDescription<ConnectionIssuePopup> type) { type.Base<IssuePopup>(); }

protected:
    std::string_view MessageKey() const override { return "daily_rewards_no_internet"; }
};

// Only the concrete popups get a name; the template is described through their Base links.
DESCRIBED_TYPE(ClockIssuePopup, "Tarrowby.ClockIssuePopup")
DESCRIBED_TYPE(ConnectionIssuePopup, "Tarrowby.ConnectionIssuePopup")

}
