#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/TextField.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/AdvancedImage.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"

class TeamData;

class TeamJoinSearchPanelOptimizedScrollViewItemData : public OptimizedScrollViewItemData {
 public:
  explicit TeamJoinSearchPanelOptimizedScrollViewItemData(std::shared_ptr<::TeamData> team)
      : TeamData(std::move(team)) {}
  std::shared_ptr<::TeamData> TeamData;
};

// A team in the list. A tap opens its card.
class TeamUIItem : public OptimizedScrollViewItem {
 public:
  Ref<AdvancedImage> logoImage;
  Ref<Engine::Label> nameText, capacityText;
  Ref<GenericButton> joinButton;

  void Initialize() override;
  void OnItemChanged(OptimizedScrollViewItemData& data) override;

 private:
  std::shared_ptr<TeamData> _teamData;
  BOOST_DESCRIBE_CLASS(TeamUIItem, (OptimizedScrollViewItem), (logoImage, nameText, capacityText, joinButton), (), ())
};

// The list of the join and the search tab: the suggested teams, or those that a search has found.
class TeamJoinSearchPanel : public Component {
 public:
  using Teams = std::vector<std::shared_ptr<TeamData>>;

  Ref<Engine::TextField> searchInputField;
  Ref<GenericButton> searchDeleteButton, searchButton;
  Ref<Object> searchFieldGo, emptyGo;  // emptyGo shows that there is no team to list
  Ref<OptimizedScrollRect> optimizedScrollRect;

  void Show(bool isForSearch);
  void OnCreated() override;

 private:
  void List(const Teams& teams);
  void ListSuggestions();
  void Search();

  struct Frame {
    float Y, Height;
  };
  std::optional<Frame> _teamScrollContainerOriginal;  // below the search field
  bool _isForSearch = false;
  int _search = 0;  // a serial number, so that a late answer to an earlier search is dropped

  BOOST_DESCRIBE_CLASS(TeamJoinSearchPanel, (Component),
                       (searchInputField, searchDeleteButton, searchButton, searchFieldGo, emptyGo,
                        optimizedScrollRect),
                       (), ())
};
