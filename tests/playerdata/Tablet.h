#pragma once

#include <fstream>

#include "engine/core/Log.h"
#include "engine/core/ReadFile.h"
#include "engine/scene/SceneReader.h"
#include "playerdata/UserManagerScript.h"
#include "tests/Answer.h"
#include "tests/play.h"

/// A device with the app on it, started and with its records loaded, but without a screen.
class Tablet {
public:
    explicit Tablet(const std::filesystem::path& folder = {}, const std::string& cloud = "fine")
        : data(folder.empty() ? ownFolder_.path : folder), play({.data = data, .width = 160, .height = 90}) {
        play.cloud(cloud);
        engine::takeLogLines();
        waitUntilLoaded();
    }

    Kelvaro::UserManagerScript& user() { return *Kelvaro::UserManagerScript::instance; }
    Kelvaro::PData& player() { return user().pdata(); }

    void seconds(double duration) {
        for (int i = 0; i < int(duration * 60); ++i) play.engine().update(1 / 60.);
    }
    void restart() {
        play.restart();
        waitUntilLoaded();
    }
    void waitUntilLoaded() {
        for (int i = 0; i < 100 && !user().IsInitialized(); ++i) seconds(0.1);
        seconds(0.2);
    }
    /// A scene of a camera and a canvas with these children, in place of what is open.
    void showOnCanvas(const std::string& children) {
        engine::World& world = engine::world();
        while (world.scenes().size() > 1) world.closeScene(*world.scenes().front());
        const std::string scene = R"({"objects": [{"name": "Main Camera", "Camera": {}},
            {"name": "Canvas", "Canvas": {}, "children": [)" +
                                  children + "]}]}";
        auto root = engine::SceneObject::makeSceneRoot("Test");
        readScene(engine::parseJson(scene, "Test"), "Test", *root);
        world.openScene(std::move(root));
    }
    template <class T>
    T await(const engine::Task<T>& task) {
        return answerOf(play.engine(), task);
    }

    /// Signs in to a family's account, which is made if need be, and starts the app again. From then on
    /// the cloud is away, so that the device has only its own files and any player id will do.
    void enterFamily(const std::string& email = "mum@example.org") {
        play.cloud("fine");
        engine::CloudAuth& auth = engine::cloud().auth;
        if (errorOf(play.engine(), auth.createUser(email, "secret1")))
            await(auth.signIn({engine::CloudCredential::password, "secret1", email}));
        play.cloud("away");
        seconds(0.1);
        Kelvaro::WhoPlays who = user().whoPlays();
        who.isFamily = true;
        user().play(who);
        restart();
    }

    /// As a game does it; the save is only on its way when this returns.
    void earn(int level, int stars) {
        user().SavePlayerProgress(
            [&](Kelvaro::PData& record) {
                record.SetJLevelProgress("Animals", level, {stars > 0, stars > 1, stars > 2});
            },
            {"jLevelProgresses"}, false);
    }
    void earnAndSave(int level, int stars) {
        earn(level, stars);
        seconds(0.2);
    }
    int stars() { return player().CalculateTotalStars(); }

    std::filesystem::path file(const std::string& name) const { return data / "files" / name; }
    bool has(const std::string& name) const { return exists(file(name)); }
    std::string read(const std::string& name) const { return engine::readFile(file(name)).value_or(""); }
    void put(const std::string& name, const std::string& content) const {
        std::ofstream(file(name)) << content;
    }

    /// How many lines of the log have held this text so far.
    int logged(const std::string& text) {
        for (auto& line : engine::takeLogLines()) log_.push_back(std::move(line.text));
        return int(std::count_if(log_.begin(), log_.end(),
                                 [&](auto& line) { return line.find(text) != line.npos; }));
    }

private:
    TemporaryFolder ownFolder_;
    std::vector<std::string> log_;

public:
    const std::filesystem::path data;
    Play play;
};
