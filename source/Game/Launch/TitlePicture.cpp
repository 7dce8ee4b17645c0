#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

using namespace Norvex;

// The picture of the title, of which the live configuration may name another version for a season. Until that version
// has come, and if it never does, the image keeps what it shows.
class TitlePicture final : public Component {
public:
    static void Describe(TypeDescription<TitlePicture> type) {
        type.Base<Component>().Fields<&TitlePicture::image, &TitlePicture::picture>();
    }

protected:
    void OnCreated() override {
        Services::Event()->AddEventHandler<ConfigChangeEvent>(this, &TitlePicture::OnConfigChange);
        Load();
    }

private:
    // Loads the picture in the next frame, when the asset service knows the new configuration, too.
    void OnConfigChange() { Services::Async()->OnNextFrame(Delegate(this, &TitlePicture::Load)); }
    void Load() { Services::Asset()->Load<Sprite>(picture)->WithValue(Delegate(this, &TitlePicture::Show)); }
    void Show(const Ref<Sprite> &sprite) {
        if (sprite)
            image->SetSprite(sprite.Get());
    }

    Ref<Image> image;
    WeakReference picture;
};
DESCRIBED_TYPE(TitlePicture, "Tarrowby.TitlePicture")

}
