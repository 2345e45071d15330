#pragma once

// Somebody who works at a piece of furniture: the DJ at the desk, a bartender behind a counter, a lead dancer
// on a platform.
//
// The figure is drawn in the piece, whose front hides a part of it. It works and rests by turns. Who has no
// name looks as the post does, and shows nothing when it is pointed at.

#include <memory>
#include <optional>

#include "actors/Actor.h"
#include "club/Furniture.h"
#include "features/staff/ClubStaff.h"
#include "features/staff/DairyTask_Worker.h"
#include "features/staff/HireTip.h"

namespace velora {

class FrnWork : public IFrnWork {
 public:
  /// The post that is worked at a piece, or none.
  static std::optional<int> postOf(const Furniture& piece);

  explicit FrnWork(Furniture& piece) : piece_(piece) {}
  ~FrnWork() override { removeWorker(); }

  void addWorker(const HireInfo* who, int jobType) override;
  void removeWorker() override;

  /// The figure of somebody at work: a row of the table of figures.
  static int figureOf(const HireInfo* who, int otherwise);
  const Ref<Actor>& actor() const { return actor_; }

 private:
  struct Post;
  static const Post& postData(int post);

  void act(const std::string& action);
  void next();
  void updateSkillIcon();

  Furniture& piece_;
  Ref<Actor> actor_;
  std::optional<HireInfo> who_;
  int post_ = 0;
  std::string free_, work_;
  bool working_ = true;
  std::unique_ptr<HireTip> tip_;
  std::unique_ptr<DairyTask_Worker> task_;
  Scope scope_;
};

}  // namespace velora
