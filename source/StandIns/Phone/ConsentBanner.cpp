/*
 * Shows the consent banner as phone sheets and keeps the answer in PhoneStorage under "consent".
 * The first layer offers the buttons that the settings name; its "More" button and the second
 * layer both open a list of services, which shows itself again after each tap until the player
 * saves. Both ways end in Dismiss, which stores the choice before the game hears of it. Later
 * questions are answered from the stored choice, and a service without a stored permission counts
 * as refused.
 */
#include "Engine/Native/IConsentPlugin.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Device.h"
#include "StandIns/Phone/Phone.h"
#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/PhoneStorage.h"
#include "StandIns/Phone/SlowAnswers.h"

namespace StandIns {

using Norvex::BannerSettings;
using Norvex::ServiceConsent;

// Asks for the player's consent once, on a phone whose region is in Europe. Of the banner's settings only the buttons
// count.
class ConsentBanner final : public Norvex::IConsentPlugin {
public:
    void initialize(Delegate<void(const Norvex::ConsentReadyStatus &)> onReady,
                    Delegate<void(const std::string &)>) override {
        // The list begins and ends with a space so that its first and last codes can match too.
        static constexpr std::string_view regions =
            " AT BE BG CH CY CZ DE DK EE ES FI FR GB GR HR HU IE IS IT LI LT LU LV MT"
            " NL NO PL PT RO SE SI SK ";
        // Counts every call, also when the region needs no banner or a choice is already stored.
        ++Phone::Told().consentPrompts;
        SlowAnswers::Send("consent", [onReady] {
            // The spaces around the region let only whole codes match: " DE " is found, " D " is
            // not. Region and storage are read when the answer is sent, not when the game asks.
            onReady({.bannerRequiredAtLocation = Contains(regions, " " + Device::Region() + " "),
                     .shouldCollectConsent = PhoneStorage::Read("consent").Count() == 0});
        });
    }

    void showFirstLayer(const BannerSettings &settings, OnDismissed onDismissed) override {
        // Indexed by the value of the button, so the captions must stay in the order of
        // BannerSettings::Button.
        constexpr const char *captions[] = {"Accept all", "Deny all", "More"};
        PhoneSheet sheet{
            "ConsentBanner", "Your privacy",
            "May this game and its partners use your data to choose adverts and to measure how it is played?"};
        for (const BannerSettings::Button button : settings.buttons)
            sheet.choices.push_back(captions[size_t(button)]);
        // The sheet has one choice per button in the same order, so the index of the choice finds
        // the button again. The buttons are copied because the player may tap long after this call
        // has returned.
        PhoneSheet::Show(sheet, [buttons = settings.buttons, onDismissed](size_t choice) {
            if (buttons[choice] == BannerSettings::Button::More)
                ListServices(Kept(), onDismissed);
            else
                Dismiss(ForAll(buttons[choice] == BannerSettings::Button::AcceptAll), onDismissed);
        });
    }
    void showSecondLayer(const BannerSettings &, OnDismissed onDismissed) override {
        ListServices(Kept(), onDismissed);
    }
    // Tells nobody, but stores the refusals, which count as a choice: the next initialize no
    // longer asks for consent.
    void denyAll() override { Keep(ForAll(false)); }

    // Gives a digit for each service: 1 if the player allows it, else 0.
    void getTcfData(Delegate<void(const std::string &)> onData) override {
        std::string digits;
        for (const ServiceConsent &consent : Kept())
            digits += consent.isGranted ? '1' : '0';
        SlowAnswers::Send("consent", [onData, digits] { onData("stand-in." + digits); });
    }
    std::string getControllerId() override { return ToHex(Sha256("consent" + Device::UniqueId())); }

    static void Describe(TypeDescription<ConsentBanner> type) { type.Interface<IConsentPlugin>(); }

private:
    using Consents = std::vector<ServiceConsent>;

    static void ListServices(const Consents &consents, const OnDismissed &onDismissed) {
        PhoneSheet sheet{"ConsentSettings", "Your choices", "Tap a purpose to allow or refuse it."};
        for (const ServiceConsent &consent : consents)
            sheet.choices.push_back(Format("{0}: {1}", consent.service, consent.isGranted ? "allowed" : "refused"));
        sheet.choices.push_back("Save");
        PhoneSheet::Show(sheet, [consents, onDismissed](size_t choice) {
            // "Save" comes after the services, so its index equals their number: with two
            // services, 0 and 1 change a service and 2 saves.
            if (choice == consents.size())
                return Dismiss(consents, onDismissed);
            // Each tap changes a copy that only the next sheet knows. Nothing is stored before
            // "Save".
            Consents changed = consents;
            changed[choice].isGranted = !changed[choice].isGranted;
            ListServices(changed, onDismissed);
        });
    }

    static void Dismiss(const Consents &consents, const OnDismissed &onDismissed) {
        Keep(consents);
        SlowAnswers::Send("consent", [consents, onDismissed] { onDismissed(consents); });
    }

    // The names serve both as captions and as keys in the storage. A renamed service would read as
    // refused until the player chooses again.
    static Consents ForAll(bool isGranted) { return {{"Adverts", isGranted}, {"Measurement", isGranted}}; }

    static Consents Kept() {
        const Dictionary kept = PhoneStorage::Read("consent");
        Consents consents = ForAll(false);
        for (ServiceConsent &consent : consents)
            consent.isGranted = kept.Has(consent.service) && kept[consent.service] == Value(true);
        return consents;
    }

    static void Keep(const Consents &consents) {
        const Dictionary kept;
        for (const ServiceConsent &consent : consents)
            kept.Set(consent.service, consent.isGranted);
        try {
            PhoneStorage::Write("consent", kept);
        } catch (const FileError &) {
            // The choice is lost, so the player is asked again at the next start.
        }
    }
};
DESCRIBED_TYPE(ConsentBanner, Norvex::IConsentPlugin::ClassName)

}
