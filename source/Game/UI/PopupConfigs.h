#pragma once

#include "Game/UI/CanvasViewType.h"

#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Asset.h"

namespace Norvex {
class IContext;
}

// The configurations of popups that belong to no feature, and the assets in which designers write them. Those of a
// feature lie with its popups.
namespace Tarrowby {

// The configuration of a popup that needs nothing but its type.
template <int32_t popupType>
struct PlainPopupConfig : Norvex::PopupConfig {
    PlainPopupConfig() { type = popupType; }
    static void Describe(TypeDescription<PlainPopupConfig> type) { type.template Base<Norvex::PopupConfig>(); }
};
using GDPRPopupConfig = PlainPopupConfig<CanvasViewType::GDPR>;
using FacebookSessionExpiredPopupConfig = PlainPopupConfig<WendalCanvasViewType::FACEBOOK_SESSION_EXPIRED>;
using ConnectionIssuePopupConfig = PlainPopupConfig<CanvasViewType::CONNECTION_ISSUE_POPUP>;
using ClockIssuePopupConfig = PlainPopupConfig<CanvasViewType::CLOCK_ISSUE_POPUP>;

struct BasicMessagePopupConfig : Norvex::GenericPopupConfig {
    BasicMessagePopupConfig() { type = CanvasViewType::BASIC_MESSAGE; }
    // Makes a message with the title "Uh-oh", this text and an OK button.
    static std::shared_ptr<BasicMessagePopupConfig> Trouble(std::string mainText);
    static void Describe(TypeDescription<BasicMessagePopupConfig> type);

    bool hasCloseButton = false;
    std::string imageKey;
    std::string buttonImageKey;
};

// The configuration of a yes-or-no question. It has no type until the code that creates it sets one.
struct BasicYesNoPopupConfig : Norvex::GenericPopupConfig {
    void SetNegativeActions(std::vector<Action> actions) { closeActions = std::move(actions); }
    static void Describe(TypeDescription<BasicYesNoPopupConfig> type);

    bool showTitleBanner = false;
    std::string negativeText;
};

// A popup's configuration to which a popup sequence passes its context, such as the occasion.
class IPopupConfigWithContext {
public:
    virtual ~IPopupConfigWithContext() = default;
    virtual std::shared_ptr<Norvex::IContext> Context() const = 0;
    virtual void SetContext(std::shared_ptr<Norvex::IContext> context) = 0;
};

// The configuration of a popup that reports whether it has opened by itself.
class IAutoPopupLogPopupConfig {
public:
    virtual ~IAutoPopupLogPopupConfig() = default;
    virtual bool IsAutoPopup() const = 0;
    virtual void SetIsAutoPopup(bool is) = 0;
};

// An asset that holds a popup's configuration: a T in ScriptablePopupConfig<T>, any configuration in
// ScriptablePopupConfig<>. Config returns the asset's own object. To change that, take a CopyOf the asset first.
//
//     { "type": "ScriptableBasicPopupConfig", "data": { "popupType": 115, "AnalyticsName": "HowToPlay" } }
template <typename T = void, typename TBase = void>
class ScriptablePopupConfig;

template <>
class ScriptablePopupConfig<> : public DataAsset {
public:
    virtual std::shared_ptr<Norvex::PopupConfig> Config() const = 0;

    static void Describe(TypeDescription<ScriptablePopupConfig> type);
};

template <typename T, typename TBase>
class ScriptablePopupConfig : public std::conditional_t<std::is_void_v<TBase>, ScriptablePopupConfig<>, TBase> {
public:
    std::shared_ptr<Norvex::PopupConfig> Config() const override { return data; }
    const std::shared_ptr<T> &Data() const { return data; }

    static void Describe(TypeDescription<ScriptablePopupConfig> type) {
        type.template Base<ScriptablePopupConfig<>>().template Field<&ScriptablePopupConfig::data>("data");
    }

private:
    std::shared_ptr<T> data = std::make_shared<T>();
};

using ScriptableBasicPopupConfig = ScriptablePopupConfig<Norvex::PopupConfig>;

}
