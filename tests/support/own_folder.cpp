// What tests write lies in a folder of their program's own: others may run at the same time.
#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

namespace {

class OwnFolder : public testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest&) override {
        auto name = (std::filesystem::temp_directory_path() / "gelmark_tests_XXXXXX").string();
        if (!mkdtemp(name.data())) throw std::runtime_error("no folder for the tests");
        folder = name;
        std::filesystem::permissions(folder, std::filesystem::perms::all); // some tests become another user
        setenv("TMPDIR", folder.c_str(), 1);
    }
    void OnTestProgramEnd(const testing::UnitTest&) override { std::filesystem::remove_all(folder); }

    std::filesystem::path folder;
};
[[maybe_unused]] const bool listens = (testing::UnitTest::GetInstance()->listeners().Append(new OwnFolder), true);

} // namespace
