#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

// Turns its object clockwise, for rays behind something precious.
class SpinningImage final : public Component {
public:
    static void Describe(TypeDescription<SpinningImage> type) {
        type.Base<Component>().Fields<&SpinningImage::speed>();
    }

private:
    void OnUpdate() override { GetTransform()->Rotate({0, 0, -speed * FrameTime::Delta()}); }

    // In degrees per second.
    float speed = 0;
};
DESCRIBED_TYPE(SpinningImage, "Tarrowby.SpinningImage")

}
