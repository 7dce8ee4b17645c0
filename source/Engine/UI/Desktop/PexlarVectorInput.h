#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/TextField.h"

#include <optional>
#include <span>
#include <variant>

namespace Norvex {

// What a vector input can edit.
using VectorValue = std::variant<Vector2Int, Vector3Int, Vector2, Vector3, Vector4>;

// Edits a vector, with a text field for each component. Those of z and w stand in rows of their own, which are hidden
// while the vector has none.
class PexlarVectorInput final : public Component {
public:
    // The whole vector, whenever the user has finished one of its components.
    Signal<PexlarVectorInput, const VectorValue &> OnValuesChange;

    // Labels that aren't overridden stay as they are.
    void SetValue(const VectorValue &value, std::span<const std::string> labelOverrides = {});
    void SetTextInternal(const std::string &x, const std::string &y, const std::optional<std::string> &z,
                         const std::optional<std::string> &w);
    void SetInteractable(bool interactable);

    const std::vector<Ref<TextField>> &Inputs() const { return inputs; }

    static void Describe(TypeDescription<PexlarVectorInput> type);

protected:
    void OnCreated() override;

private:
    void OnChangeValue(const std::string &);

    // For x, y, z and w.
    std::vector<Ref<TextField>> inputs;
    std::vector<Ref<Label>> labels;

    // The last one that was shown tells the kind.
    std::optional<VectorValue> vectorType;
};

}
