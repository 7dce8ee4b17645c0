#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/SlowAnswers.h"

#include "Engine/Native/NativeShare.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Device.h"

namespace StandIns {

// There are no other apps to pass a link to, so it goes to the clipboard.
class ShareSheet final : public Norvex::INativeSharePlugin {
public:
    void share(const std::string &text, const std::string &url, Action onComplete) override {
        PhoneSheet::Show({"ShareSheet", "Share", text, {"Copy the link", "Cancel"}}, [url, onComplete](size_t choice) {
            if (choice == 0)
                Device::SetClipboard(url);
            SlowAnswers::Send("sharing", onComplete);
        });
    }

    static void Describe(TypeDescription<ShareSheet> type) { type.Interface<INativeSharePlugin>(); }
};
DESCRIBED_TYPE(ShareSheet, Norvex::INativeSharePlugin::ClassName)

}
