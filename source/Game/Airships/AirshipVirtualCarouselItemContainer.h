#pragma once

#include "Game/Airships/IAirshipService.h"
#include "Game/UI/Carousel/CarouselItemContainer.h"

namespace Hostside {
class Material;
}

namespace Tarrowby {

// One airship in the carousel of the map's panel.
class AirshipVirtualCarouselItemContainer final : public CarouselItemContainer {
public:
    struct DataModel {
        // The largest comes first.
        int32_t order = 0;
        // If false, the airship is shown in grey.
        bool interactable = false;
        Ref<WendalAirshipDefinition> airship;
    };
    using Models = std::vector<DataModel>;

    // All items share the list of their page.
    void SetModels(std::shared_ptr<const Models> shared) { models = std::move(shared); }

    int DataIndex() const override { return dataIndex; }
    void SetDataIndex(int index) override;
    SceneObject *Content() const override { return airship.Get(); }
    // Destroys the former content.
    void SetContent(SceneObject *newContent) override;

    // Asks for the airship's model, which may come later.
    void Bind() override;
    void Unbind() override;
    void CheckInteractive();

    static void Describe(TypeDescription<AirshipVirtualCarouselItemContainer> type);

private:
    const DataModel *Model() const;
    void HandleAirshipInstantiatedIntoContainer(const std::string &key, SceneObject &view);

    std::shared_ptr<const Models> models;
    Ref<Material> gray;

    bool isInteractable = true;
    int dataIndex = -1;
    // Empty while no airship is shown.
    std::string airshipKey;
    Ref<SceneObject> airship;
};

}
