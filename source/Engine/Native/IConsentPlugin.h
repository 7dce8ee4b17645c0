#pragma once

#include "Foundation/Signal.h"

#include <string>
#include <vector>

namespace Norvex {

// The look of the consent prompt. The native side decides everything that isn't set here.
struct BannerSettings {
    enum class Layout { Sheet, PopupCenter };
    enum class Alignment { Start, Center };
    enum class Button { AcceptAll, DenyAll, More };

    // Settings of the prompt's first layer, which asks for consent to everything. Its buttons stand in one column.
    Layout layout = Layout::Sheet;
    std::string headerImageUrl;
    float headerImageHeight = 0;
    Alignment headerImageAlignment = Alignment::Start;
    Alignment titleAlignment = Alignment::Start;
    Alignment messageAlignment = Alignment::Start;
    std::vector<Button> buttons;
    float overlayOpacity = 0.5f;
    // Settings of the second layer, which lists the services.
    bool secondLayerHasCloseButton = true;

    bool disablesSystemBackButton = false;
    bool isFullScreen = false;
};

struct ConsentReadyStatus {
    bool bannerRequiredAtLocation = false;
    bool shouldCollectConsent = false;
};

struct ServiceConsent {
    std::string service;
    bool isGranted = false;
};

// The native side of the consent prompt, created by FindPlugin. Stores the player's answers, and calls back on the main
// thread.
class IConsentPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.Consent";
    using OnDismissed = Delegate<void(const std::vector<ServiceConsent> &consents)>;

    virtual ~IConsentPlugin() = default;
    virtual void initialize(Delegate<void(const ConsentReadyStatus &)> onReady,
                            Delegate<void(const std::string &message)> onError) = 0;
    virtual void showFirstLayer(const BannerSettings &settings, OnDismissed onDismissed) = 0;
    virtual void showSecondLayer(const BannerSettings &settings, OnDismissed onDismissed) = 0;
    virtual void denyAll() = 0;
    virtual void getTcfData(Delegate<void(const std::string &tcString)> onData) = 0;
    virtual std::string getControllerId() = 0;
};

}
