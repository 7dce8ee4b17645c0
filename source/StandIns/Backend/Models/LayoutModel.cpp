#include "StandIns/Backend/Models/LayoutModel.h"

#include "Foundation/Bytes.h"
#include "Foundation/Conversion.h"
#include "Hostside/Drawing/LayoutShapes.h"

namespace StandIns {

LayoutModel::LayoutModel(Frame &frame) : Service(frame) {
    frame.OnPath("POST", "/shapes/generate", [this](const Request &request) {
        constexpr int most = 200;
        const int count = Convert<int>(request.JsonBody()["count"]);
        if (count < 0 || count > most)
            throw Refusal(400, "It draws up to 200 shapes at a time");
        RandomGenerator random = this->frame.NewRandom();
        const List images;
        for (int i = 0; i < count; i++)
            images.Add(ToBase64(Hostside::LayoutShape::Draw(random).ToPng()));
        return Answer::OfJson(Dictionary{{"images", images}});
    });
}

BACKEND_SERVICE(LayoutModel)

}
