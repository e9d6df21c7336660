#pragma once

#include <doctest/doctest.h>

#include "challenges/picture/JScene.h"
#include "engine/scene/World.h"
#include "tests/play.h"

/// A child at the picture challenges. It knows the answers from the scene, and gives them with its fingers.
struct PictureVisit : Play {
    explicit PictureVisit(const std::filesystem::path& microphone = {});

    static Kelvaro::JScene& scene() { return *engine::world().find<Kelvaro::JScene>(); }
    static Kelvaro::JUserManager& manager() { return *Kelvaro::JUserManager::Instance; }
    static Kelvaro::GameStatusUI& scorer() { return *scene().gameStatusUI; }
    /// In pixels.
    static engine::Vec2 middleOf(const engine::SceneObject& object);
    /// A point of the picture, from its middle.
    static engine::Vec2 onScreen(engine::Vec2 point);
    /// The picture in its colours, which holds its things.
    static engine::SceneObject& paper() { return *scene().wordbook->coloredScene->child(0); }

    /// By way of the map, without its walk; returns when the first task is set.
    void enter(const std::string& picture, int kind, int instructions = 0);
    void waitUntil(const std::function<bool()>& condition);
    void carry(const std::string& what, engine::Vec2 to);

    void solveChallenge();
    void skipToChallenge(int index);
    void solveQuestion();
    void solveWordRound();
    /// Whatever is left of it, up to the score board.
    void solveLevel();
};
