/*
 * Sets up the popup service with five definitions, a popup class whose behaviour is controlled by
 * its configuration, and a connection that answers when it is told to. The constructor writes the
 * content, binds the services and then instantiates the context that installs the popup manager.
 * Tests make configurations with ConfigOf, show them through Open and read what happened from the
 * answers and the skipped names. ConfigOf must give the names, since both records consist of
 * nothing else.
 */
#pragma once

#include "Engine/ScreensFixture.h"

#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupManager.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Screens/UIManager.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// The values must agree with the ids in the factory that PopupsTest writes. Missing, which is 3,
// has no definition there, so a request for it finds no template.
enum TestPopupType : int32_t { Gift = 1, Toast, Missing, Quiz, Shop };

// A request can fail at two points. isValid is asked of the configuration itself, while isAccepted
// takes effect later, when the popup is set up.
struct TestConfig : Norvex::PopupConfig {
    explicit TestConfig(int32_t newType = Gift) { type = newType; }
    bool Valid() const override { return isValid; }
    static void Describe(TypeDescription<TestConfig> type) { type.Base<PopupConfig>(); }

    bool isValid = true;
    bool isAccepted = true;
};

struct TestPopup : BasePopup<> {
    static void Describe(TypeDescription<TestPopup> type) { type.Base<BasePopup>(); }
    // The message with id 117 uses the same template but a configuration of another class. The
    // cast then gives null and the popup accepts it.
    bool Setup() override {
        const auto config = dynamic_cast<TestConfig *>(&Config());
        return !config || config->isAccepted;
    }
};

// Registered in this header, so that other tests can use the classes without linking the tests of popups.
inline const TypeRegistration testConfigClass(Foundation::Detail::sourceOf<TestConfig>, "Tests.TestConfig", __FILE__);
// The registered name is the one that templates use as the key of the component. Being inline, the
// variable exists once even if several sources include this header.
inline const TypeRegistration testPopupClass(Foundation::Detail::sourceOf<TestPopup>, "Tests.TestPopup", __FILE__);

// Keeps the callbacks of all pings until Answer is called, so a test can look at the time in which
// the reply is still open.
struct ScriptedConnection : Norvex::IConnectionService {
    bool Connected() const override { return true; }
    void Ping(StatusCallback callback) override { waiting.push_back(callback); }
    void Answer(bool isConnected) {
        // The list is emptied before the callbacks run. A callback that pings again is then kept
        // for the next answer and does not change the list being walked.
        for (const StatusCallback &callback : std::exchange(waiting, {}))
            callback(isConnected);
    }

    std::vector<StatusCallback> waiting;
};

// Tests the game's popup service with popups that open and close at once. The popups are recorded by their analytics
// names.
class PopupsTest : public Norvex::ScreensTest {
protected:
    PopupsTest() {
        using namespace Norvex;
        Write("popup", R"({"type": "Template", "object": {"components": {"Tests.TestPopup": {}}}})");
        services.Bind<IUserInterfaceService, UIManager>();
        services.BindInstance<IConnectionService>(connection);
        // All definitions share one template, so a test can change every popup by writing "popup"
        // anew before it opens one. The toast and the shop differ by their flags.
        Write("popups", R"({"type": "PopupFactory",
            "definitions": ["#gift", "#toast", "#quiz", "#shop", "#message"],
            "#gift": {"type": "PopupDefinition", "id": 1, "template": "popup"},
            "#toast": {"type": "PopupDefinition", "id": 2, "template": "popup", "toast": true},
            "#quiz": {"type": "PopupDefinition", "id": 4, "template": "popup"},
            "#shop": {"type": "PopupDefinition", "id": 5, "template": "popup", "requiresConnectivity": true},
            "#message": {"type": "PopupDefinition", "id": 117, "template": "popup"}})");
        Write("installer", R"({"type": "PopupManagerInstaller", "bindServiceNonLazy": true, "factory": "popups",
            "preWarmPopupsDefinitions": ["popups#gift"]})");
        // Comes after the writing and binding above, because the context names the installer, and
        // the installer names the factory.
        Instantiate(Load<SceneObject>("app", R"({"type": "Template", "object": {
            "components": {"RootProjectContext": {"assetInstallers": ["installer"]}}}})"));
        Services::Event()->AddEventHandler<PopupSkippedEvent>(
            [this](PopupSkippedEvent &event) { skipped.push_back(event.PopupConfig->AnalyticsName); });
    }

    // The close actions record "no" and the affirmative actions "yes", each behind the name. The
    // name is copied into them, as they run long after this call.
    std::shared_ptr<TestConfig> ConfigOf(int32_t type, std::string name) {
        const auto config = std::make_shared<TestConfig>(type);
        config->AnalyticsName = name;
        config->closeActions.push_back([this, name] { answers.push_back(name + " no"); });
        config->affirmativeActions.push_back([this, name] { answers.push_back(name + " yes"); });
        return config;
    }
    // Waits two frames for the popup to be made and returns whatever is open then. That is null if
    // the request was refused or still waits for the connection, and the older popup if one was
    // open before.
    Norvex::AbstractPopup *Open(const std::shared_ptr<TestConfig> &config) {
        popups->SetNextPopup(config);
        Step(2);
        return popups->CurrentPopup();
    }
    // Closes one popup after the other until none is open. Returns their names.
    std::vector<std::string> CloseAll() {
        std::vector<std::string> names;
        // Four frames between the popups let the next one open. The limit of 20 ends a chain in
        // which closing keeps opening another.
        for (Step(4); popups->CurrentPopup() && names.size() < 20; Step(4)) {
            names.push_back(popups->CurrentPopup()->Config()->AnalyticsName);
            popups->CurrentPopup()->Close();
        }
        return names;
    }
    bool IsInputBlocked() const { return Norvex::Services::Blockade()->IsBlocked(Norvex::BlockadeType::Input); }

    // Creates an object from the text of a content file.
    template <typename T>
    T &Make(std::string_view text) {
        // The counter gives each object its own asset name, so a later text does not replace an
        // earlier one.
        return Require(Load<T>("asset" + ToText(++assets), text), text);
    }
    // Replaces a service by a new fake.
    template <typename Service, typename Fake>
    Fake &Provide() {
        // The returned reference outlives the local pointer because the binding goes on holding
        // the fake.
        const auto fake = std::make_shared<Fake>();
        services.BindInstance<Service>(fake);
        return *fake;
    }

    // Members are built before the constructor body binds anything, so the service has to be
    // looked up later, when it is used.
    Norvex::ServiceRef<Norvex::IPopupService> popups;
    const std::shared_ptr<ScriptedConnection> connection = std::make_shared<ScriptedConnection>();
    std::vector<std::string> answers;
    std::vector<std::string> skipped;

private:
    int assets = 0;
};

}
