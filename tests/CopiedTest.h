#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Errors.h"
#include "Foundation/Json.h"
#include "Foundation/Random.h"

#include "ProcessCopy.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <sanitizer/lsan_interface.h>
#include <sys/wait.h>
#include <typeinfo>
#include <unistd.h>

// GCC has it, but no header that says so.
extern "C" void __sanitizer_purge_allocator();

// What takes long to make, such as a started game, can be made once for several tests: each then goes on from it in a
// copy of the process, and leaves nothing behind. The fixture names the class of that as `CopiedFrom`. For one that
// must make everything by itself this is void.
namespace CopiedTests {

// While there is one, its process-wide state outlives the present test.
class Model {
public:
    virtual ~Model() = default;
    // What it has written, for each copy as it was at first.
    virtual std::filesystem::path Files() const = 0;
    // Ends what other threads are at, so that the process can be copied. The copy takes it up again.
    virtual void Pause() = 0;
    virtual void Resume() {}

    // How long a test that goes on from it takes, where a test without a copy takes 1.
    static constexpr int Weight = 3;
};

// The copies' ends leave it alone.
inline Model *model = nullptr;

// None in a test that makes its own.
template <typename Fixture>
Fixture *Original() {
    return dynamic_cast<Fixture *>(model);
}

inline std::filesystem::path FilesAtStart() { return model->Files().string() + "-at-start"; }

inline void EndModel() {
    if (!model)
        return;
    std::filesystem::remove_all(FilesAtStart());
    delete std::exchange(model, nullptr);
}

template <std::derived_from<Model> T>
void MakeModel() {
    EndModel();
    model = new T;
    model->Pause();
    // Each copy with an error would have to sort the program's functions anew.
    Error("").StackText();
    // In a copy, whoever awaits one of the original's would wait for whichever thread has its number there.
    AwaitOtherThreads();
    std::filesystem::copy(model->Files(), FilesAtStart(), std::filesystem::copy_options::recursive);
    // What the start has freed needs no copies.
    __sanitizer_purge_allocator();
    // The first test begins like all others.
    SharedRandom().Seed(GTEST_FLAG_GET(random_seed));
}

inline void RestoreFiles() {
    std::filesystem::remove_all(model->Files());
    std::filesystem::copy(FilesAtStart(), model->Files(), std::filesystem::copy_options::recursive);
}

// Of a test that runs in copies.
struct CopiedClass {
    // As GoogleTest names it.
    std::string mangledName;
    const std::type_info *model;
    int weight;
};

inline std::vector<CopiedClass> &Classes() {
    static std::vector<CopiedClass> classes;
    return classes;
}

template <typename Test>
void Add() {
    using Original = typename Test::CopiedFrom;
    Classes().push_back({typeid(Test).name(), &typeid(Original), Original::Weight});
}

// None for tests that run by themselves.
inline const CopiedClass *ClassOf(const testing::TestSuite &suite) {
    // Those with parameters have "Instances/" before the class, and "/0" behind the test.
    std::string_view fixture = suite.name(), test = suite.GetTestInfo(0)->name();
    if (suite.GetTestInfo(0)->value_param()) {
        fixture.remove_prefix(fixture.find('/') + 1);
        test = test.substr(0, test.find('/'));
    }
    const std::string name = std::string(fixture) + "_" + std::string(test) + "_Test";
    const std::string mangled = std::to_string(name.size()) + name;
    const auto found = std::ranges::find_if(Classes(), [&](const CopiedClass &known) {
        return known.mangledName.ends_with(mangled) || known.mangledName.ends_with(mangled + "E");
    });
    return found == Classes().end() ? nullptr : &*found;
}

// In the copy: tells the original what the test has found, and ends.
class Reporter : public testing::EmptyTestEventListener {
public:
    explicit Reporter(int pipe) : pipe(pipe) {}

private:
    void OnTestEnd(const testing::TestInfo &test) override {
        const List parts;
        for (int i = 0; i < test.result()->total_part_count(); ++i) {
            const testing::TestPartResult &part = test.result()->GetTestPartResult(i);
            parts.Add(List{int32_t(part.type()), part.file_name() ? part.file_name() : "", part.line_number(),
                           part.message()});
        }
        const std::string text = Json::Stringify(parts);
        for (size_t sent = 0; sent < text.size();) {
            const ssize_t count = write(pipe, text.data() + sent, text.size() - sent);
            if (count <= 0)
                std::abort();
            sent += size_t(count);
        }
        // What ends with the program is the original's.
        std::fflush(nullptr);
        __lsan_do_leak_check();
        _exit(0);
    }

    const int pipe;
};

// In the original: a test that finds the same.
class Reported : public testing::Test {
public:
    Reported(std::string text, int status) : text(std::move(text)), status(status) {}

private:
    void TestBody() override {
        if (!text.empty()) {
            for (const Value &part : Json::Parse(text).AsList()) {
                const List fields = part.AsList();
                GTEST_MESSAGE_AT_(std::string(fields[1].AsText()).c_str(), Convert<int32_t>(fields[2]),
                                  std::string(fields[3].AsText()).c_str(),
                                  testing::TestPartResult::Type(Convert<int32_t>(fields[0])));
            }
        }
        if (WIFSIGNALED(status))
            ADD_FAILURE() << "It ended with signal " << WTERMSIG(status);
        else if (text.empty() || status != 0)
            ADD_FAILURE() << "It ended with " << WEXITSTATUS(status);
    }

    const std::string text;
    const int status;
};

// Runs the present test in a copy. Answers null there, and in the original what stands for the test once it is over.
inline testing::Test *RunInCopy() {
    int pipe[2];
    if (::pipe(pipe) != 0)
        throw InvalidOperationError("There is no pipe");
    RestoreFiles();
    const pid_t copy = CopyProcess();
    if (copy == 0) {
        close(pipe[0]);
        testing::TestEventListeners &listeners = testing::UnitTest::GetInstance()->listeners();
        delete listeners.Release(listeners.default_result_printer());
        listeners.Append(std::make_unique<Reporter>(pipe[1]).release());
        model->Resume();
        return nullptr;
    }
    close(pipe[1]);
    std::string text;
    char buffer[4096];
    for (ssize_t count; (count = read(pipe[0], buffer, sizeof buffer)) > 0;)
        text.append(buffer, size_t(count));
    close(pipe[0]);
    int status = 0;
    waitpid(copy, &status, 0);
    return std::make_unique<Reported>(std::move(text), status).release();
}

// One that runs alone needs no copy.
template <typename Test>
testing::Test *Create() {
    using Original = typename Test::CopiedFrom;
    if (!CopiedTests::Original<Original>() && testing::UnitTest::GetInstance()->test_to_run_count() > 1)
        MakeModel<Original>();
    testing::Test *reported = model ? RunInCopy() : nullptr;
    return reported ? reported : new Test;
}

template <typename Test>
concept Copied = std::derived_from<typename Test::CopiedFrom, Model>;

}

// How GoogleTest makes the tests of TEST_F and of TEST_P.
template <CopiedTests::Copied T>
class testing::internal::TestFactoryImpl<T> : public TestFactoryBase {
public:
    TestFactoryImpl() { CopiedTests::Add<T>(); }
    Test *CreateTest() override { return CopiedTests::Create<T>(); }
};
template <CopiedTests::Copied T>
class testing::internal::ParameterizedTestFactory<T> : public TestFactoryBase {
public:
    using ParamType = typename T::ParamType;

    explicit ParameterizedTestFactory(ParamType parameter) : parameter(std::move(parameter)) { CopiedTests::Add<T>(); }
    Test *CreateTest() override {
        T::SetParam(&parameter);
        return CopiedTests::Create<T>();
    }

private:
    const ParamType parameter;
};
