#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Hostside/CanvasFixture.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Text/Label.h"

#include <filesystem>
#include <fstream>

namespace Norvex {

// For testing components in the way designers use them: pieces are written in the format of content files, and placed
// in the middle of the canvas. They can use the game's fonts, materials and the pictures in "pictures/ui".
class PieceTest : public CanvasTest {
protected:
    PieceTest() {
        for (const char *part : {"fonts", "drawing", "pictures/ui"})
            UseContent(part);
        ContentLoader::SetFolder(folder);
        Services &services = Services::Container();
        services.BindInstance(std::make_shared<LoggingService>());
        services.BindInstance(std::make_shared<EventService>());
        services.BindInstance(std::make_shared<BlockadeService>());
        services.BindInstance(std::make_shared<AsyncService>());
        Step();
    }
    ~PieceTest() override { std::filesystem::remove_all(folder); }

    // Copies a folder of the game's content into the content of the test.
    void UseContent(const std::string &part) const {
        namespace fs = std::filesystem;
        fs::create_directories(folder / part);
        fs::copy(fs::path("content") / part, folder / part,
                 fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    }
    // Creates a piece from its JSON, and returns its component of the class T. `parts` are further parts of the file,
    // each as "#name": { ... }.
    template <typename T>
    T &Make(std::string_view object, std::string_view parts = {}) {
        const std::string name = "Piece" + std::to_string(++pieces);
        std::ofstream(folder / (name + ".json"))
            << R"({"type": "Template", "object": )" << object << (parts.empty() ? "" : ",") << parts << "}";
        piece = Instantiate(ContentLoader::Current().Load<Template>(name)->Root(), canvas->GetTransform());
        return *Ref<T>(piece->GetComponentInChildren<T>(true));
    }
    // Creates a piece, then runs a frame.
    template <typename T>
    T &Show(std::string_view object) {
        T &component = Make<T>(object);
        Step();
        return component;
    }
    // Creates a template that pieces can refer to by name.
    Ref<SceneObject> Define(const std::string &name, std::string_view object) {
        std::ofstream(folder / (name + ".json")) << R"({"type": "Template", "object": )" << object << "}";
        return ContentLoader::Current().Load<Template>(name)->Root();
    }
    // Finds a part of the last created piece.
    template <typename T = Transform>
    T &Part(std::string_view path) const {
        const Ref<Transform> part = piece->GetTransform()->Find(path);
        return *Ref<T>(part->GetComponent<T>());
    }
    template <typename T>
    T *Asset(std::string_view part) const {
        return ContentLoader::Current().Load<T>("Piece" + std::to_string(pieces) + std::string(part)).Get();
    }
    bool IsOn(std::string_view path) const { return Part(path).Host()->IsActiveInHierarchy(); }
    void Pass(double seconds) { Step(int(std::lround(seconds * 100)), TimeSpan::FromSeconds(0.01)); }

    Ref<SceneObject> piece;

private:
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("Pieces" + std::to_string(getpid()));
    int pieces = 0;
};

}
