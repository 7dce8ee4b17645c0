#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/TextField.h"

#include <optional>
#include <span>
#include <variant>

namespace Norvex {

// The vectors that can be edited.
using VectorValue = std::variant<Vector2Int, Vector3Int, Vector2, Vector3, Vector4>;

// Edits a vector, with a text field for each component. The fields for z and w are in rows of their own, which are
// hidden if the vector doesn't have these components.
class PexlarVectorInput final : public Component {
public:
    // Raised with the whole vector when the user has changed one of its components.
    Signal<PexlarVectorInput, const VectorValue &> OnValuesChange;

    // Labels without an override stay unchanged.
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

    // In the order x, y, z, w.
    std::vector<Ref<TextField>> inputs;
    std::vector<Ref<Label>> labels;

    // The last vector that was shown. New values have the same type.
    std::optional<VectorValue> vectorType;
};

}
