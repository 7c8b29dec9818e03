#include "view/achievement/CommentDialog.h"

#include "engine/Sprite.h"
#include "engine/TextField.h"
#include "manager/Game.h"
#include "utils/NumberText.h"
#include "view/style/Type.h"

namespace {

class CommentItem : public BaseItem {
 public:
  CommentItem(const Review& review, std::function<void()> like)
      : BaseItem("view/achievement/CommentItem") {
    const auto write = [&](const char* node, const std::string& words, float width) {
      auto& text = find<Text>(node);
      text.setText(words);
      if (constexpr float kLeastScale = 0.7f; text.size().width * kLeastScale > width) {
        text.setBox(Size{width, 0});  // smaller letters couldn't be read: two lines
        text.setPosition(text.position() - Vec2{0, 6});
      }
      text.setMaxWidth(width);
    };
    find("Good").setVisible(review.good);
    write("Service", review.district, 130);
    write("Name", review.name, 130);
    find<Text>("Content").setText(review.text);
    write("Nice_num", shortNumber(review.likes), 62);
    write("Time", momentText(review.time, user().now()), 130);
    auto& button = find<Button>("Button_nice");
    auto& icon = button.make<Sprite>("Resources/achievement/like.png");
    icon.setPosition({28, 19});
    const bool mine = review.player == user().commander().id;
    if (review.liked || mine) button.setColor({130, 130, 130});
    button.onClick(std::move(like));
  }
};

}  // namespace

CommentDialog::CommentDialog(TankId tank)
    : BaseDialog("view/achievement/CommentDialog"),
      tank_(tank),
      list_(find("Image_1"), {16, 108, 830, 340}, {.size = {826, 104}},
            [this](int row) {
              return std::make_unique<CommentItem>(reviews_[size_t(row)],
                                                   [this, row] { like(size_t(row)); });
            }),
      field_(find("InputBg").make<TextField>()) {
  field_.setName("field");
  field_.setStyle(type::text());
  field_.setSize({600, 40});
  field_.setAnchor({0, 0});
  field_.setPosition({18, 6});
  field_.setPlaceholder("说说您对这辆战车的看法");
  field_.setMaxLength(int(longestReview));
  draft_.open("review " + std::to_string(int(tank)));
  field_.onEnter([this] { post(); });
  find<Button>("Btn_comment").onClick([this] { post(); });
  none_ = &find("Image_1").make<EmptyNote>(Vec2{431, 280});
  none_->say("还没有人点评这辆战车");
  none_->setVisible(false);
  useFrame(1, "Resources/achievement/reviews.png");
  useMaterial(Material::Card);
  closeOutside();
  listing_ =
      requests().send("review.list", {{"tank", tank}}, [this](const Reply& reply) { show(reply); });
}

void CommentDialog::show(const Reply& reply) {
  reviews_ = reply.get<std::vector<Review>>("reviews");
  none_->setVisible(reviews_.empty());
  list_.show(int(reviews_.size()));
}

void CommentDialog::post() {
  if (post_) return;
  post_ = requests().send("review.write", {{"tank", tank_}, {"text", field_.text()}},
                          [this](const Reply& reply) {
                            field_.setText("");
                            draft_.drop();
                            show(reply);
                          });
}

void CommentDialog::like(size_t row) {
  if (like_) return;
  like_ = requests().send("review.like", {{"review", reviews_[row].id}}, [this, row](const Reply&) {
    ++reviews_[row].likes;
    reviews_[row].liked = true;
    list_.refresh();
  });
}
