#pragma once

#include "CopiedTest.h"
#include "StandIns/Backend/TestBackend.h"

#include "Engine/State/ClientStore.h"

namespace Tarrowby {

// For a fixture whose game knows the backend from its start on. In a copy that is the original's.
struct WithBackend {
    ~WithBackend() { backend.Stop(); }

private:
    WithBackend *const original = CopiedTests::Original<WithBackend>();
    const std::unique_ptr<TestBackend> own = original ? nullptr : std::make_unique<TestBackend>("content/backend");

public:
    TestBackend &backend = original ? original->backend : *own;
};

// What the tests of such a fixture go on from.
template <std::derived_from<WithBackend> Fixture>
class StartedWithBackend : public Fixture, public CopiedTests::Model {
    void TestBody() override {}
    void Pause() override {
        Norvex::WriteClientStore();
        this->backend.Stop();
    }
    void Resume() override { this->backend.Start(); }
};

}
