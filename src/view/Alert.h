#pragma once

#include <functional>
#include <string>

#include "view/BaseView.h"

// A small box over the screen: something to know, or a question.
//
//   notice("补给已经发完");
//   confirm("确定要分解这辆坦克吗？", [this] { decompose(); });
class Alert : public BaseDialog {
 public:
  struct Question {
    std::string text;
    std::function<void()> yes = {};  // none: there is only something to know
    std::string title = "提示";
    std::string confirm = "确定", cancel = "取消";
    std::unique_ptr<Node> content = {};  // in place of a text; its middle is its origin
    Size contentSize = {};
  };
  explicit Alert(Question question);

  void fit() override;

 private:
  float height_;
};

void notice(std::string_view text);
void confirm(std::string_view text, std::function<void()> yes);
